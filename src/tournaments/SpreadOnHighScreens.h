#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

#include <vector>

// Screens that are higher than the design have more room between the parts of a page.
class SpreadOnHighScreens : public ScreenFitter {
protected:
    void Fit() override;

private:
    std::vector<Ref<Transform>> m_parts;
    std::vector<float> m_shares; // 1 keeps to the upper edge, 0 to the middle, -1 to the lower edge
    float m_spread = 0;          // by how much they have moved
    PUBLISH(SpreadOnHighScreens, ScreenFitter, m_parts, m_shares)
};
