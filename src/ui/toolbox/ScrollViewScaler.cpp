/*
 * Scales the items on every update by their distance from this object along the scroll axis.
 * Refresh must run first, as it collects the items and the item size; until then the reach is 0
 * and OnUpdate returns early.
 */
#include "ui/toolbox/ScrollViewScaler.h"

#include "platform/objects/SceneObject.h"
#include "ui/layout/LayoutController.h"
#include "ui/toolbox/ScrollableArea.h"

#include <algorithm>
#include <cmath>

REGISTER_COMPONENT(ScrollViewScaler)

void ScrollViewScaler::OnWake() { m_scrollView = GetComponent<ScrollableArea>(); }

void ScrollViewScaler::Refresh()
{
    m_objects.clear();
    const SceneObject& container = m_scrollView->GetContentContainer();
    for (size_t i = 0; i < container.GetChildCount(); ++i)
        m_objects.emplace_back(container.GetChild(i).GetTransform());
    m_bounds = m_layoutController->GetSize(); // of one item
}

void ScrollViewScaler::OnUpdate()
{
    const float reach = m_scrollView->AlongAxis({m_bounds, 0}); // from this distance on, items have the small scale
    if (reach <= 0) return;
    for (const Ref<Transform>& item : m_objects) {
        // The reference may have become empty since Refresh.
        if (!item) continue;
        const float distance = std::abs(m_scrollView->AlongAxis(item->GetPosition() - GetTransform().GetPosition()));
        // With scales 1 and 0.5 and a reach of 200, an item 100 away gets 0.75.
        item->SetLocalScale(Lerp(m_bigScale, m_littleScale, std::min(1.0f, distance / reach)));
    }
}
