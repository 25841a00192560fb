/*
 * Evaluates a smooth curve by choosing four neighbouring control points and blending them with a
 * cubic polynomial.
 */
#include "effects/CatmullRomCurve.h"

#include <algorithm>
#include <stdexcept>

Vector3 CatmullRomCurve::CatmullRom(float t, Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
{
    // `b` is the slope at p1. At t = 1 the terms add up to p2, so neighbouring segments join.
    const Vector3 b = 0.5f * (p2 - p0), c = 0.5f * (2.0f * p0 - 5.0f * p1 + 4.0f * p2 - p3),
                  d = 0.5f * (3.0f * p1 - p0 - 3.0f * p2 + p3);
    return p1 + t * (b + t * (c + t * d));
}

void CatmullRomCurve::CreateSpline(std::vector<Vector3> controlPoints)
{
    if (controlPoints.size() < 4) throw std::invalid_argument("Catmull-Rom spline requires at least 4 control points.");
    splineControlPoints = std::move(controlPoints);
}

Vector3 CatmullRomCurve::EvaluateSpline(float t) const
{
    // `t` and the length count segments. The curve ends at the last point but one.
    if (t >= GetLength()) return splineControlPoints[splineControlPoints.size() - 2];
    t = std::max(t, 0.0f);
    // With six points, t = 1.5 gives segment 1 and the fraction 0.5, which blends the points 1 to
    // 4.
    const auto segment = static_cast<size_t>(t);
    const Vector3* points = &splineControlPoints[segment];
    return CatmullRom(t - static_cast<float>(segment), points[0], points[1], points[2], points[3]);
}
