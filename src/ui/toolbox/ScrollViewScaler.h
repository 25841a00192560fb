#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <vector>

class LayoutController;
class ScrollableArea;

// Scales the items of the `ScrollableArea` on the same object: the nearer an item is to this object, the larger it is.
class ScrollViewScaler : public Component {
public:
    // Call this after the items have changed.
    void Refresh();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    float m_bigScale = 1;    // of an item at this object's position
    float m_littleScale = 1; // of items that are at least one item's size away
    Ref<LayoutController> m_layoutController;
    Ref<ScrollableArea> m_scrollView;
    std::vector<Ref<Transform>> m_objects;
    Vector2 m_bounds{0, 0}; // the size of one item, as the layout gives it
    PUBLISH(ScrollViewScaler, Component, m_bigScale, m_littleScale, m_layoutController)
};
