#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

#include <vector>

// Moves the parts of a page apart on screens that are taller than the design.
class SpreadOnHighScreens : public ScreenFitter {
protected:
    void Fit() override;

private:
    std::vector<Ref<Transform>> m_parts;
    std::vector<float> m_shares; // for each part: 1 moves it with the screen's upper edge, -1 with the lower one
    float m_spread = 0;          // how much higher the screen's upper edge is than in the design
    PUBLISH(SpreadOnHighScreens, ScreenFitter, m_parts, m_shares)
};
