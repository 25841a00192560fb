/*
 * Passes the animated size on to the sprite only when it has changed. Enabling first takes over
 * the sprite's size, so nothing is written until then.
 */
#include "ui/toolbox/AnimateDetailSpriteDimensions.h"

#include "platform/drawing/SlicedSprite.h"

REGISTER_COMPONENT(AnimateDetailSpriteDimensions)

void AnimateDetailSpriteDimensions::OnEnable()
{
    if (m_sprite) m_dimensions = m_dimensionsLastFrame = m_sprite->GetDimensions();
}

void AnimateDetailSpriteDimensions::OnUpdate()
{
    if (m_dimensions == m_dimensionsLastFrame) return;
    if (m_sprite) m_sprite->SetDimensions(m_dimensions);
    m_dimensionsLastFrame = m_dimensions;
}
