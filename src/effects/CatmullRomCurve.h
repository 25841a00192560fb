#pragma once

#include "platform/objects/Math.h"

#include <vector>

// A smooth way through points. Its segment i leads from point i + 1 to point i + 2; the first point and the last one
// only bend the ends.
class CatmullRomCurve {
public:
    // From p1 (0) to p2 (1).
    static Vector3 CatmullRom(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3);

    CatmullRomCurve() = default;
    explicit CatmullRomCurve(std::vector<Vector3> controlPoints) { CreateSpline(std::move(controlPoints)); }

    // Throws a `std::invalid_argument` for fewer than four points.
    void CreateSpline(std::vector<Vector3> controlPoints);
    // May be written at any time.
    std::vector<Vector3>& ControlPoints() { return splineControlPoints; }
    // The number of its segments, and so the end of its parameter.
    float GetLength() const { return static_cast<float>(splineControlPoints.size()) - 3; }
    Vector3 EvaluateSpline(float t) const;

private:
    std::vector<Vector3> splineControlPoints;
};
