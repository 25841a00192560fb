/*
 * Builds a flat disc as a fan of triangles around a centre vertex when the component wakes, and
 * hands it to the renderer of the same object.
 */
#include "effects/CircleQuad.h"

#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <numbers>

REGISTER_COMPONENT(CircleQuad)

void CircleQuad::OnWake()
{
    // Fewer than three segments would enclose no area.
    GetComponent<MeshRenderer>()->SetMesh(std::make_shared<const Mesh>(GenerateDonutQuad(std::max(m_segments, 3))));
}

// A disc without a hole, although the name says otherwise.
Mesh CircleQuad::GenerateDonutQuad(int segments)
{
    Mesh disc;
    disc.positions.emplace_back(0, 0, 0);
    disc.uvs.emplace_back(0.5f, 0.5f);
    const auto count = static_cast<uint32_t>(segments);
    for (uint32_t i = 0; i < count; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
        // The radius is 0.5, so adding 0.5 below maps the rim into texture coordinates from 0 to
        // 1.
        const Vector2 rim = Vector2(std::cos(angle), std::sin(angle)) / 2.0f;
        disc.positions.emplace_back(rim, 0);
        disc.uvs.push_back(rim + Vector2(0.5f));
        // The remainder closes the disc: with 32 segments, the last triangle leads from vertex 32
        // back to vertex 1.
        disc.triangles.insert(disc.triangles.end(), {0, (i + 1) % count + 1, i + 1});
    }
    disc.normals.assign(disc.positions.size(), Vector3(0, 0, -1));
    return disc;
}
