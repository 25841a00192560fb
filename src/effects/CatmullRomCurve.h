#pragma once

#include "platform/objects/Math.h"

#include <vector>

// A smooth curve through points. Segment i leads from point i + 1 to point i + 2: the curve doesn't reach the first and
// the last point, which only bend its ends.
class CatmullRomCurve {
public:
    // Returns the point at `t` between p1 (0) and p2 (1).
    static Vector3 CatmullRom(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3);

    CatmullRomCurve() = default;
    explicit CatmullRomCurve(std::vector<Vector3> controlPoints) { CreateSpline(std::move(controlPoints)); }

    // Throws `std::invalid_argument` if there are fewer than four points.
    void CreateSpline(std::vector<Vector3> controlPoints);
    // The caller may change the points at any time.
    std::vector<Vector3>& ControlPoints() { return splineControlPoints; }
    // The number of segments, which is also the largest `t` for `EvaluateSpline`.
    float GetLength() const { return static_cast<float>(splineControlPoints.size()) - 3; }
    // Returns the point of the curve at `t`: 1.5 is the middle of the second segment.
    Vector3 EvaluateSpline(float t) const;

private:
    std::vector<Vector3> splineControlPoints;
};
