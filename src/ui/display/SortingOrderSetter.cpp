/*
 * Passes a number that a clip can animate on to a renderer, in each update and whenever it is set
 * by code.
 */
#include "ui/display/SortingOrderSetter.h"

#include "platform/drawing/Renderer.h"

REGISTER_COMPONENT(SortingOrderSetter)

void SortingOrderSetter::SetSortingOrder(float order)
{
    m_sortingOrder = order;
    OnUpdate();
}

void SortingOrderSetter::OnUpdate()
{
    // The cast cuts toward zero: 2.9 becomes 2, and -2.9 becomes -2.
    if (m_sprite) m_sprite->SetSortingOrder(static_cast<int>(m_sortingOrder));
}
