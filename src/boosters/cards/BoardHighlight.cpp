/*
 * Switches the light on and off, and takes its size from the sprite.
 */
#include "boosters/cards/BoardHighlight.h"

#include "platform/drawing/SlicedSprite.h"
#include "ui/activators/SceneObjectExtensions.h"

#include <utility>

REGISTER_COMPONENT(BoardHighlight)

void BoardHighlight::SetHighlight(bool on)
{
    // Repeating the current state does nothing; the flag starts as false, so a first call with
    // false changes nothing.
    if (std::exchange(m_highlightVisible, on) != on) SceneObjectExtensions::CustomActivate(*m_highlight, on);
}

Vector2 BoardHighlight::GetHighLightDimensions() const { return m_sprite->GetDimensions(); }
