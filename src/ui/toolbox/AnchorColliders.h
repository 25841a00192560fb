#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"

#include <vector>

class BoxCollider;

// Places touch areas side by side, from the left and the right edge of a container inwards. The areas' parent must have
// its origin at the container's left edge, and each area must have its own origin at its left edge.
class AnchorColliders : public Component {
public:
    enum class AnchorPoint { Left = 0, Right = 1 };
    struct AnchorElement {
        Ref<BoxCollider> collider;
        AnchorPoint anchor = AnchorPoint::Left;
        FIELDS(AnchorElement, collider, anchor)
    };

protected:
    void OnUpdate() override;

private:
    void PlaceSideBySide(float containerWidth);

    float m_padding = 0;
    Ref<BoxCollider> m_containerCollider;
    std::vector<AnchorElement> m_childColliders;
    float m_lastContainerWidth = -1; // negative: not measured yet
    PUBLISH(AnchorColliders, Component, m_padding, m_containerCollider, m_childColliders)
};
ENUMERATORS(AnchorColliders::AnchorPoint, Left, Right)
