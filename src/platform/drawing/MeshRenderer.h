#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Renderer.h"

// Draws a mesh with its material's main texture, white without one.
//
//     {"type": "MeshRenderer", "m_mesh": "mesh:pack", "m_material": "material:pack"}
class MeshRenderer : public Renderer {
public:
    // The mesh is shared, not copied.
    void SetMesh(std::shared_ptr<const Mesh> mesh);
    const Mesh* GetSharedMesh() const { return m_ownMesh ? m_ownMesh.get() : m_mesh.get(); }
    // This renderer's own mesh, at first a copy of the shared one. Code may change it, even every frame.
    Mesh& GetMesh();

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    std::shared_ptr<const Mesh> m_mesh;
    std::shared_ptr<Mesh> m_ownMesh;
    PUBLISH(MeshRenderer, Renderer, m_mesh)
};
