#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/json/Record.h"

// A point of a rectangle, such as a text, a panel or the screen.
enum class Anchor {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
};
ENUMERATORS(Anchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
            LowerRight)

// The way from the middle of a rectangle to the anchor, in halves of the rectangle's size: (-1, 1) for `UpperLeft`.
constexpr Vector2 AnchorDirection(Anchor anchor)
{
    const int index = static_cast<int>(anchor);
    return {static_cast<float>(index % 3 - 1), static_cast<float>(1 - index / 3)};
}

// The rectangle of the given size whose anchor is at the origin.
constexpr Rect AnchoredRect(Vector2 size, Anchor anchor)
{
    const Vector2 direction = AnchorDirection(anchor);
    const float x = -direction.x * size.x / 2;
    const float y = -direction.y * size.y / 2;
    return {x - size.x / 2, y - size.y / 2, x + size.x / 2, y + size.y / 2};
}
