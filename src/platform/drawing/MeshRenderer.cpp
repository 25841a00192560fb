/*
 * Writes a mesh into a draw list, with its vertices already in world space. The mesh is either the
 * shared one or a private copy that `GetMesh` makes on demand; drawing and bounds ask
 * `GetSharedMesh`, which prefers the copy.
 */
#include "platform/drawing/MeshRenderer.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Transform.h"

#include <glm/geometric.hpp>

REGISTER_COMPONENT(MeshRenderer)

void MeshRenderer::SetMesh(std::shared_ptr<const Mesh> mesh)
{
    m_mesh = std::move(mesh);
    // Otherwise the private copy would go on hiding the new mesh. References from `GetMesh` end
    // here.
    m_ownMesh = nullptr;
}

Mesh& MeshRenderer::GetMesh()
{
    if (!m_ownMesh) m_ownMesh = m_mesh ? std::make_shared<Mesh>(*m_mesh) : std::make_shared<Mesh>();
    return *m_ownMesh;
}

Bounds MeshRenderer::GetLocalBounds() const
{
    const Mesh* mesh = GetSharedMesh();
    return mesh ? mesh->GetBounds() : Bounds();
}

void MeshRenderer::Draw(DrawList& list) const
{
    const Mesh* mesh = GetSharedMesh();
    if (!mesh || mesh->triangles.empty()) return;
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Color color = VertexColor();
    const uint32_t plainColor = PackColor(color);
    const uint32_t plainNormal = PackNormal({0, 0, -1}); // towards the viewer
    Vertex* vertex = list.AddMesh(GetSharedMaterial(), mesh->positions.size(), mesh->triangles);
    for (size_t i = 0; i < mesh->positions.size(); ++i, ++vertex) {
        vertex->position = Vector3(world * Vector4(mesh->positions[i], 1));
        vertex->uv = {i < mesh->uvs.size() ? mesh->uvs[i] : Vector2(0), Vertex::FromMaterial};
        vertex->color = plainColor;
        if (i < mesh->colors.size()) {
            const Color& own = mesh->colors[i];
            // The mesh's own colour is multiplied by the renderer's: 0.5 and 0.5 give 0.25.
            vertex->color = PackColor({color.r * own.r, color.g * own.g, color.b * own.b, color.a * own.a});
        }
        vertex->normal = plainNormal;
        // The 0 as fourth component keeps the object's position out of the normal, which is only a
        // direction.
        if (i < mesh->normals.size()) vertex->normal = PackNormal(Vector3(world * Vector4(mesh->normals[i], 0)));
    }
}
