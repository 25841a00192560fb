#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class LayoutController;
class ScrollableArea;

// Makes the items of the scrollable area beside it the larger the nearer they are to this object.
class ScrollViewScaler : public Component {
public:
    // Call this after the items have changed.
    void Refresh();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    float m_bigScale = 1;    // beside this object
    float m_littleScale = 1; // an item's size away, and farther
    Ref<LayoutController> m_layoutController;
    Ref<ScrollableArea> m_scrollView;
    std::vector<Ref<Transform>> m_objects;
    Vector2 m_bounds{0, 0};
    PUBLISH(ScrollViewScaler, Component, m_bigScale, m_littleScale, m_layoutController)
};
