/*
 * Draws a sprite stretched to the same anchored rectangle that it reports as its bounds.
 */
#include "platform/drawing/SlicedSprite.h"

REGISTER_COMPONENT(SlicedSprite)

Bounds SlicedSprite::GetLocalBounds() const { return AnchoredRect(m_dimensions, m_anchor); }

void SlicedSprite::Draw(DrawList& list) const { DrawStretched(list, AnchoredRect(m_dimensions, m_anchor)); }
