#pragma once

#include "platform/drawing/Sprite.h"

#include <vector>

// Draws only the part of a sprite within an outline, as a piece that can fly off. The piece's origin is the middle of
// the outline.
class SpritePiece : public Sprite {
public:
    // The middle of the outline, in the sprite's coordinates.
    Vector2 GetMiddle() const;

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    std::vector<Vector2> m_outline; // its corners in the sprite's coordinates, in order; must be convex
    PUBLISH(SpritePiece, Sprite, m_outline)
};
