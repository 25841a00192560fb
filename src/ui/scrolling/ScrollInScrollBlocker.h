#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

class ClickableItem;
class ScrollRectWithBounce;

// Belongs to a list on a page of the menus' pager. When a drag begins, it decides by the direction whether the list or
// the pager may move, and stops the other.
class ScrollInScrollBlocker : public Component {
public:
    // Stops the list for a horizontal drag, else the pager.
    void TurnOnScrollRect(bool horizontal);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnDownScrollRect();
    void OnRelease();
    void BackgroundOverUpdate();
    void DecideScrollDirection(Vector2 travel);
    Vector2 FingerPosition() const;

    float m_threshold = 1; // how far the finger moves before the decision
    Ref<ClickableItem> m_uiItem;
    Ref<ScrollRectWithBounce> m_verticalScroll;
    Vector2 m_startPosition{0, 0};
    bool m_isDeciding = false;
    PUBLISH(ScrollInScrollBlocker, Component, m_threshold, m_uiItem, m_verticalScroll)
};
