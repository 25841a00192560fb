#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Mask;
class ScrollRectWithBounce;

// Lets a list fill its page from the top bar to the tab bar, whatever the size of the window.
class BetweenBars : public ScreenFitter {
protected:
    void Fit() override;

private:
    Ref<ScrollRectWithBounce> m_list;
    Ref<Mask> m_mask;
    Ref<BoxCollider> m_area; // where a finger scrolls the list
    float m_head = 0;        // height of the free space above the list
    PUBLISH(BetweenBars, ScreenFitter, m_list, m_mask, m_area, m_head)
};
