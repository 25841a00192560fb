#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Mask;
class ScrollRectWithBounce;
class SlicedSprite;

// Stretches the panel in which the player chooses cards. On tall screens, too, the panel then reaches from the top bar
// to the lower edge, and its list shows more cards.
class SelectionFitter : public ScreenFitter {
protected:
    void OnWake() override;
    void Fit() override;

private:
    Ref<Transform> m_upper; // the title, the hand and the list
    Ref<Transform> m_lower; // the buttons
    Ref<SlicedSprite> m_panel;
    Ref<ScrollRectWithBounce> m_list;
    Ref<Mask> m_mask;        // cuts off the cards beyond the list
    Ref<BoxCollider> m_area; // where a finger can scroll the list
    float m_authoredPanelHeight = 0;
    float m_authoredListHeight = 0;
    PUBLISH(SelectionFitter, ScreenFitter, m_upper, m_lower, m_panel, m_list, m_mask, m_area)
};
