#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Renderer.h"

// Draws a mesh with its material's main texture, white without one.
//
//     {"type": "MeshRenderer", "m_mesh": "mesh:pack", "m_material": "material:pack"}
class MeshRenderer : public Renderer {
public:
    // Shares it.
    void SetMesh(std::shared_ptr<const Mesh> mesh);
    const Mesh* GetSharedMesh() const { return m_ownMesh ? m_ownMesh.get() : m_mesh.get(); }
    // This renderer's own, to be written by code, as often as every frame: a copy of the shared one at first.
    Mesh& GetMesh();

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    std::shared_ptr<const Mesh> m_mesh;
    std::shared_ptr<Mesh> m_ownMesh;
    PUBLISH(MeshRenderer, Renderer, m_mesh)
};
