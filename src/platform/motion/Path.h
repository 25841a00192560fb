#pragma once

#include "platform/objects/Math.h"

#include <vector>

enum class PathKind { Straight, CatmullRom };

// A way through points, measured so that something can move along it at an even speed.
class Path {
public:
    Path(std::vector<Vector3> points, PathKind kind, int resolution);

    // `done`: the fraction of its length, 0 … 1.
    Vector3 At(float done) const;

private:
    // `place` counts the points: 1.5 lies half-way from the second to the third.
    Vector3 PointAt(float place) const;

    std::vector<Vector3> m_points;
    PathKind m_kind;
    int m_resolution;
    std::vector<float> m_lengths; // from the beginning to each step
};
