#pragma once

#include "platform/objects/Component.h"

class Renderer;

// Lets a clip animate the sorting order of a sprite or text.
class SortingOrderSetter : public Component {
public:
    // Takes effect at once.
    void SetSortingOrder(float order);

protected:
    void OnUpdate() override;

private:
    float m_sortingOrder = 0; // only its whole part counts
    Ref<Renderer> m_sprite;
    PUBLISH(SortingOrderSetter, Component, m_sortingOrder, m_sprite)
};
