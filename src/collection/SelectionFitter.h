#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Mask;
class ScrollRectWithBounce;
class SlicedSprite;

// Makes the panel in which cards are chosen reach from the top bar to the lower edge on high screens, too: its list
// shows more.
class SelectionFitter : public ScreenFitter {
protected:
    void OnWake() override;
    void Fit() override;

private:
    Ref<Transform> m_upper;
    Ref<Transform> m_lower;
    Ref<SlicedSprite> m_panel;
    Ref<ScrollRectWithBounce> m_list;
    Ref<Mask> m_mask;
    Ref<BoxCollider> m_area;
    float m_authoredPanel = 0; // heights
    float m_authoredList = 0;
    PUBLISH(SelectionFitter, ScreenFitter, m_upper, m_lower, m_panel, m_list, m_mask, m_area)
};
