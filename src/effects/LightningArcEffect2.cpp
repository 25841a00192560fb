#include "effects/LightningArcEffect2.h"

#include "effects/CatmullRomCurve.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/Random.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"

#include <glm/geometric.hpp>

#include <cmath>

REGISTER_COMPONENT(LightningArcEffect2)

namespace {

constexpr int SegmentCount = 24;
constexpr float FullCircle = 6.2831855f;

} // namespace

void LightningArcEffect2::OnStart()
{
    m_offset1 = Random::Range(0.0f, FullCircle);
    m_offset2 = Random::Range(0.0f, FullCircle);
}

void LightningArcEffect2::OnUpdate()
{
    constexpr int FramesPerFlash = 3; // each flash has another random shape
    if (!target1 || !target2 || Time::FrameCount() % FramesPerFlash != 0) return;
    const Vector2 from(target1->GetPosition()), to(target2->GetPosition());
    const Vector2 span = from - to;
    const auto sway = [&](float offset) {
        return Vector2(span.y, -span.x) * std::sin(4 * static_cast<float>(Time::Now()) + offset) * m_noiseScale;
    };
    // The first and the last point lie beyond the targets. The curve doesn't reach them: they only bend its ends.
    std::vector<Vector3> points;
    for (const Vector2 point : {from + 0.25f * span + sway(m_offset1), from, (from + to) / 2.0f + sway(m_offset2), to,
                                to - 0.25f * span + sway(m_offset2)})
        points.push_back(GetTransform().InverseTransformPoint({point, 0}));
    RebuildMesh(CatmullRomCurve(std::move(points)));
}

// Makes a strip along the curve, with random jitter. It is bright in the middle and transparent at the edges.
void LightningArcEffect2::RebuildMesh(const CatmullRomCurve& curve)
{
    // The tiny vector keeps the sum from being 0, which has no direction.
    const Vector3 along =
        glm::normalize(curve.EvaluateSpline(curve.GetLength()) - curve.EvaluateSpline(0) + Vector3(0.001f, 0, 0));
    const Vector3 across(-along.y, along.x, 0);
    Mesh& mesh = m_meshRenderer->GetMesh();
    mesh.Clear();
    for (int i = 0; i <= SegmentCount; ++i) {
        const float done = static_cast<float>(i) / SegmentCount;
        const float fade = std::sin(done * FullCircle / 2); // 0 at both targets, 1 halfway
        const Vector3 point =
            curve.EvaluateSpline(done * curve.GetLength()) + across * (Random::Range(-0.5f, 0.5f) * m_width * fade);
        for (const float side : {-1.0f, 0.0f, 1.0f}) {
            mesh.positions.push_back(point + across * (side * m_width / 4));
            mesh.uvs.emplace_back(done, (side + 1) / 2);
            mesh.colors.push_back(Color().WithAlpha(side == 0 ? fade : 0));
        }
        if (i == 0) continue;
        // The first vertex of the previous cross-section: each has three.
        const auto previous = static_cast<uint32_t>(mesh.positions.size()) - 6;
        for (const uint32_t column : {previous, previous + 1})
            mesh.triangles.insert(mesh.triangles.end(),
                                  {column, column + 1, column + 4, column, column + 4, column + 3});
    }
}
