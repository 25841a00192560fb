#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Renderer.h"

// Draws a mesh with its material's main texture, or white if the material has none.
//
//     {"type": "MeshRenderer", "m_mesh": "mesh:pack", "m_material": "material:pack"}
class MeshRenderer : public Renderer {
public:
    // The mesh is shared, not copied.
    void SetMesh(std::shared_ptr<const Mesh> mesh);
    const Mesh* GetSharedMesh() const { return m_ownMesh ? m_ownMesh.get() : m_mesh.get(); }
    // A mesh of this renderer alone, which code may change, even in every frame. The first call makes it, as a copy of
    // the shared one.
    Mesh& GetMesh();

    Bounds GetLocalBounds() const override;
    void Draw(DrawList& list) const override;

private:
    std::shared_ptr<const Mesh> m_mesh; // may be shared with other renderers
    std::shared_ptr<Mesh> m_ownMesh;    // from `GetMesh`, and shown instead of `m_mesh`; null until then
    PUBLISH(MeshRenderer, Renderer, m_mesh)
};
