#include "ui/toolbox/DonutQuad.h"

#include "platform/drawing/MeshRenderer.h"
#include "platform/objects/SceneObject.h"

#include <cmath>

REGISTER_COMPONENT(DonutQuad)

void DonutQuad::OnUpdate()
{
    if (std::abs(m_currentHoleSize - m_hole) > 1e-6f) Generate();
}

void DonutQuad::Generate()
{
    m_currentHoleSize = m_hole;
    Mesh& mesh = GetComponent<MeshRenderer>()->GetMesh();
    mesh.Clear();
    for (const float size : {1.0f, m_hole}) // the corners of the outer edge, then those of the hole
        for (const Vector2 corner : {Vector2(-1, 1), Vector2(1, 1), Vector2(1, -1), Vector2(-1, -1)}) {
            mesh.positions.emplace_back(corner * s_size * 0.5f * size, 0);
            mesh.uvs.push_back(Vector2(0.5f) + corner * 0.5f * size);
            mesh.normals.emplace_back(0, 0, -1);
        }
    for (uint32_t side = 0; side < 4; ++side) { // two triangles between an outer edge and the hole
        const uint32_t next = (side + 1) % 4;
        for (const uint32_t vertex : {side, next, next + 4, side, next + 4, side + 4})
            mesh.triangles.push_back(vertex);
    }
}
