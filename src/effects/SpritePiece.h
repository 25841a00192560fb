#pragma once

#include "platform/drawing/Sprite.h"

#include <vector>

// What lies within an outline of a sprite, as a piece that can fly off. Its origin is the outline's middle.
class SpritePiece : public Sprite {
public:
    // In the sprite.
    Vector2 GetMiddle() const;

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    std::vector<Vector2> m_outline; // its corners in the sprite, in order; must be convex
    PUBLISH(SpritePiece, Sprite, m_outline)
};
