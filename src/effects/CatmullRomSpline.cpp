#include "effects/CatmullRomSpline.h"

#include "platform/drawing/MeshRenderer.h"

#include <glm/geometric.hpp>

#include <algorithm>

REGISTER_COMPONENT(CatmullRomSpline)

void CatmullRomSpline::SetStartAndLength(float start, float length)
{
    splineStart = start;
    splineLength = length;
}

void CatmullRomSpline::OnLateUpdate()
{
    if (!m_curve.ControlPoints().empty()) UpdateMesh(splineStart, splineLength);
}

// Positions and lengths are in segments of the curve.
void CatmullRomSpline::UpdateMesh(float spriteStart, float spriteLength)
{
    // A strip that begins before the curve slides in: only its end is visible yet, with the end of the texture.
    const bool slidesIn = spriteStart < 0;
    float v = slidesIn ? -spriteStart / spriteLength : uvOffset;
    const float length = slidesIn ? spriteStart + spriteLength : spriteLength; // without what lies before the curve
    float t = std::clamp(spriteStart, 0.0f, m_curve.GetLength());
    const float visible = std::clamp(length, 0.0f, m_curve.GetLength() - t);

    const float visiblePart = visible / spriteLength;
    const int count = std::max(static_cast<int>(static_cast<float>(nrOfSegments) * visiblePart), 2);
    const float step = visible / static_cast<float>(count), stepOfV = uvScale * visiblePart / static_cast<float>(count);

    Mesh& mesh = meshRenderer->GetMesh();
    mesh.Clear();
    for (int i = 0; i < count; ++i, t += step, v += stepOfV) {
        const Vector3 point = m_curve.EvaluateSpline(t);
        const Vector3 ahead = m_curve.EvaluateSpline(t + 0.01f) - point; // the curve's direction
        const float distance = glm::length(ahead);
        const Vector3 side = distance > 0 ? Vector3(ahead.y, -ahead.x, 0) * (splineWidth / distance) : Vector3(0);
        mesh.positions.insert(mesh.positions.end(), {point + side, point - side});
        mesh.uvs.emplace_back(uvFlip ? 0 : 1, v);
        mesh.uvs.emplace_back(uvFlip ? 1 : 0, v);
        if (i == 0) continue;
        const auto previous = static_cast<uint32_t>(2 * i - 2); // the first of the two vertices added before these
        mesh.triangles.insert(mesh.triangles.end(),
                              {previous + 2, previous, previous + 1, previous + 3, previous + 2, previous + 1});
    }
}
