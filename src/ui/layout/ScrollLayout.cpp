/*
 * Walks through the children in their order and moves a running end point along the layout
 * direction. Each child's shown bounds, scaled to the parent's units, are centred half their size
 * beyond that point, which then advances by the full size and the padding.
 */
#include "ui/layout/ScrollLayout.h"

#include "platform/objects/SceneObject.h"
#include "ui/display/DisplayUtils.h"

REGISTER_COMPONENT(ScrollLayout)

void ScrollLayout::RepositionChildren()
{
    // The order must match the values of the direction enumeration, which index this table.
    constexpr Vector3 Directions[] = {{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    const Vector3 direction = Directions[static_cast<size_t>(m_layoutDirection)];
    const bool isVertical = direction.y != 0;

    Vector3 end(0, 0, 0); // where the next child begins
    for (size_t i = 0; i < GetObject().GetChildCount(); ++i) {
        const SceneObject& child = GetObject().GetChild(i);
        Transform& transform = child.GetTransform();
        const Bounds bounds = child.IsActiveSelf() ? DisplayUtils::GetRendererBoundsInChildren(transform) : Bounds();
        const Vector3 size = bounds.GetSize() * transform.GetLocalScale();
        Vector3 offset = bounds.GetCenter() * transform.GetLocalScale();
        float& offsetAcross = isVertical ? offset.x : offset.y;
        if (m_ignorePositionOffset) offsetAcross = 0; // aligns the children's origins, not what they show

        const Vector3 half = direction * (isVertical ? size.y : size.x) * 0.5f;
        // With Down, padding 12 and heights 100 and 60, the centres are at y = -50 and -142.
        const Vector3 position = end + half - offset;
        const Vector3 oldPosition = transform.GetLocalPosition();
        transform.SetLocalPosition({m_useYOnly ? oldPosition.x : position.x, position.y,
                                    m_useYOnly || m_ignoreZLed ? oldPosition.z : position.z});
        end += half * 2.0f + direction * static_cast<float>(m_padding);
    }
}
