#pragma once

#include "platform/objects/Math.h"

#include <vector>

enum class PathKind { Straight, CatmullRom };

// A way through points, along which something can move at an even speed.
class Path {
public:
    // `resolution`: in how many steps a curve is measured from one point to the next.
    Path(std::vector<Vector3> points, PathKind kind, int resolution);

    // Returns the position after a fraction of the path's length, 0 … 1.
    Vector3 At(float done) const;

private:
    // `index` counts the points from 0, with fractions: 1.5 is half-way from the second to the third.
    Vector3 PointAt(float index) const;

    std::vector<Vector3> m_points;
    PathKind m_kind;
    int m_resolution;
    std::vector<float> m_lengths; // of the path up to each step
};
