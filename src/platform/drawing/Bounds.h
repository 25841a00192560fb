/*
 * Holds the value types for flat areas and for boxes. Neither puts its edges in order, so callers
 * must pass the smaller ones first. A `Rect` turns implicitly into a `Bounds` without depth at z =
 * 0.
 */
#pragma once

#include "platform/objects/Math.h"

#include <glm/common.hpp>

// A rectangle in units, y up.
struct Rect {
    float left = 0, bottom = 0, right = 0, top = 0;

    float Width() const { return right - left; }
    float Height() const { return top - bottom; }
    Vector2 Size() const { return {Width(), Height()}; }
    Vector2 Center() const { return {(left + right) / 2, (bottom + top) / 2}; }
    bool Contains(Vector2 point) const
    {
        return point.x >= left && point.x <= right && point.y >= bottom && point.y <= top;
    }
    bool Overlaps(const Rect& other) const
    {
        // Rectangles that merely share an edge don't overlap, although `Contains` counts the edges
        // as inside.
        return left < other.right && other.left < right && bottom < other.top && other.bottom < top;
    }
    bool operator==(const Rect&) const = default;
};

// An axis-aligned box.
struct Bounds {
    Vector3 min{0, 0, 0};
    Vector3 max{0, 0, 0};

    // This is the single point at the origin, not an empty box: after `Include` of (5, 5, 0) it
    // still reaches back to (0, 0, 0).
    Bounds() = default;
    Bounds(Vector3 least, Vector3 greatest) : min(least), max(greatest) {}
    Bounds(const Rect& rect) : min(rect.left, rect.bottom, 0), max(rect.right, rect.top, 0) {}

    Vector3 GetCenter() const { return (min + max) * 0.5f; }
    Vector3 GetSize() const { return max - min; }
    void Include(Vector3 point)
    {
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    // Transforms the box with the matrix, and returns the smallest axis-aligned box around the result.
    Bounds Moved(const Matrix4& matrix) const;
};
