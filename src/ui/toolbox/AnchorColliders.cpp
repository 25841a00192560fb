/*
 * Compares the container's width with the last one in each update, and places the areas again only
 * if it has changed by at least 0.01. A change in an area's own width alone moves nothing.
 */
#include "ui/toolbox/AnchorColliders.h"

#include "platform/objects/Transform.h"
#include "platform/touch/BoxCollider.h"

#include <cmath>

REGISTER_COMPONENT(AnchorColliders)

namespace {

float WidthOf(const BoxCollider& collider) { return collider.GetBounds().GetSize().x; }

} // namespace

void AnchorColliders::OnUpdate()
{
    const float width = WidthOf(*m_containerCollider);
    if (std::abs(width - m_lastContainerWidth) < 0.01f) return;
    m_lastContainerWidth = width;
    PlaceSideBySide(width);
}

void AnchorColliders::PlaceSideBySide(float containerWidth)
{
    float left = m_padding;
    float right = containerWidth - m_padding;
    // In a container 100 wide, with a padding of 5 and areas 20 wide, the left ones go to 5 and
    // 30, the right ones to 75 and 50.
    for (const AnchorElement& element : m_childColliders) {
        Transform& transform = element.collider->GetTransform();
        const float width = WidthOf(*element.collider);
        const bool isLeft = element.anchor == AnchorPoint::Left;
        transform.SetLocalPosition({isLeft ? left : right - width, transform.GetLocalPosition().y, 0});
        if (isLeft)
            left += width + m_padding;
        else
            right -= width + m_padding;
    }
}
