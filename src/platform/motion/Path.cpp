#include "platform/motion/Path.h"

#include <glm/geometric.hpp>

#include <algorithm>

Path::Path(std::vector<Vector3> points, PathKind kind, int resolution)
    : m_points(std::move(points)), m_kind(kind), m_resolution(kind == PathKind::Straight ? 1 : std::max(resolution, 1))
{
    // Measures the path up to each step. Each way from one point to the next has `m_resolution` steps.
    m_lengths.push_back(0);
    Vector3 last = m_points.front();
    for (size_t step = 1; step <= (m_points.size() - 1) * static_cast<size_t>(m_resolution); ++step) {
        const Vector3 next = PointAt(static_cast<float>(step) / static_cast<float>(m_resolution));
        m_lengths.push_back(m_lengths.back() + glm::distance(last, next));
        last = next;
    }
}

Vector3 Path::At(float done) const
{
    const float length = std::clamp(done, 0.0f, 1.0f) * m_lengths.back();
    const auto after = std::ranges::upper_bound(m_lengths, length);
    if (after == m_lengths.end()) return m_points.back();
    const auto before = after - 1;
    const float step = static_cast<float>(before - m_lengths.begin()) + (length - *before) / (*after - *before);
    return PointAt(step / static_cast<float>(m_resolution));
}

Vector3 Path::PointAt(float index) const
{
    const size_t from = std::min(static_cast<size_t>(index), m_points.size() - 1);
    const float t = index - static_cast<float>(from);
    const Vector3 b = m_points[from];
    if (from + 1 == m_points.size()) return b;
    const Vector3 c = m_points[from + 1];
    if (m_kind == PathKind::Straight) return Lerp(b, c, t);

    // The curve from b to c also depends on the points before and behind these two, a and d. At the ends of the path,
    // where one is missing, it is made up by mirroring.
    const Vector3 a = from > 0 ? m_points[from - 1] : 2.0f * b - c;
    const Vector3 d = from + 2 < m_points.size() ? m_points[from + 2] : 2.0f * c - b;
    return 0.5f * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * (t * t) +
                   (3.0f * b - 3.0f * c + d - a) * (t * t * t));
}
