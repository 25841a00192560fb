#pragma once

#include "ui/fitting/screen/ScreenFitter.h"

class BoxCollider;
class Mask;
class ScrollRectWithBounce;
class SlicedSprite;

// Stretches the panel in which the player chooses cards, so that it reaches from the top bar to the lower edge of tall
// screens, too. Its list then shows more cards.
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
    float m_authoredPanelHeight = 0;
    float m_authoredListHeight = 0;
    PUBLISH(SelectionFitter, ScreenFitter, m_upper, m_lower, m_panel, m_list, m_mask, m_area)
};
