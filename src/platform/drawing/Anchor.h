#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/json/Record.h"

// Which point of a text, a panel or the screen lies on the origin.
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

// From the middle of a thing to its anchor, in halves of its size: (-1, 1) for the upper left.
constexpr Vector2 AnchorDirection(Anchor anchor)
{
    const int index = static_cast<int>(anchor);
    return {static_cast<float>(index % 3 - 1), static_cast<float>(1 - index / 3)};
}

// The rectangle of that size whose anchor lies on the origin.
constexpr Rect AnchoredRect(Vector2 size, Anchor anchor)
{
    const Vector2 direction = AnchorDirection(anchor);
    const float x = -direction.x * size.x / 2;
    const float y = -direction.y * size.y / 2;
    return {x - size.x / 2, y - size.y / 2, x + size.x / 2, y + size.y / 2};
}
