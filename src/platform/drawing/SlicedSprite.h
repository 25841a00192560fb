#pragma once

#include "platform/drawing/Anchor.h"
#include "platform/drawing/Sprite.h"

// A panel, bar or button of any size. Its corners and the width of its edges never change.
//
//     {"type": "SlicedSprite", "m_sprite": "sprite:popup", "m_dimensions": [670, 400], "m_anchor": "UpperCenter"}
class SlicedSprite : public Sprite {
public:
    Vector2 GetDimensions() const { return m_dimensions; }
    void SetDimensions(Vector2 dimensions) { m_dimensions = dimensions; }
    // The point of the panel that is at the object's position.
    Anchor GetAnchor() const { return m_anchor; }
    void SetAnchor(Anchor anchor) { m_anchor = anchor; }

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    Vector2 m_dimensions{100, 100};
    Anchor m_anchor = Anchor::MiddleCenter;
    PUBLISH(SlicedSprite, Sprite, m_dimensions, m_anchor)
};
