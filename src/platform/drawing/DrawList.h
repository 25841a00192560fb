#pragma once

#include "platform/drawing/Bounds.h"
#include "platform/drawing/Material.h"
#include "platform/objects/Math.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class Camera;
class Mask;
class Renderer;
class SceneObject;

// One format for everything that is drawn, so that sprites, texts, particles and meshes go out together.
struct Vertex {
    Vector3 position; // in the world
    Vector3 uv;       // z is a sprite's number, with x and y in that sprite's texels, or a constant below
    uint32_t color;   // straight alpha, see `PackColor`
    uint32_t normal;

    static constexpr float FromMaterial = -1; // the material's "_MainTex"
    // The font's picture, with x and y in its texels. Subtract the number of the letter's layer, and up to 0.9 to draw
    // the letter bolder by that part of its soft edge.
    static constexpr float FromFont = -2;
};
uint32_t PackColor(Color color);
uint32_t PackNormal(Vector3 normal);

// What one camera draws, in order, as triangles and the draw calls that they go out in. Renderers write into it; it
// knows nothing of a GPU.
class DrawList {
public:
    struct Call {
        const Material* material;
        uint32_t firstIndex;
        uint32_t indexCount;
        uint16_t maskDepth; // drawn where that many masks overlap
        enum Kind : uint8_t { Paint, ClearMasks, AddMask } kind;
    };

    // Room for `count` quads, four vertices each, around: lower left, upper left, upper right, lower right. Valid until
    // the next call. Quads that are painted alike share a draw call.
    Vertex* AddQuads(const Material& material, size_t count);
    // Room for the vertices of one mesh; the triangles count from its first vertex.
    Vertex* AddMesh(const Material& material, size_t vertexCount, std::span<const uint32_t> triangles);

    // Everything that the camera sees now. Keeps its memory from frame to frame.
    void Collect(const Camera& camera);

    // Removes what can't be seen in a picture of that many pixels. A quad may be cut into several.
    void DropHidden(const Matrix4& viewProjection, Vector2 pixels);

    std::span<const Vertex> Vertices() const { return {m_vertices.data(), m_vertexCount}; }
    std::span<const uint32_t> Indices() const { return {m_indices.data(), m_indexCount}; }
    const std::vector<Call>& Calls() const { return m_calls; }

private:
    struct Item {
        uint64_t order;
        uint32_t place; // in the tree
        uint32_t mask;  // index + 1 in m_masks
        const Renderer* renderer;

        bool operator<(const Item& other) const
        {
            return order != other.order ? order < other.order : place < other.place;
        }
    };
    struct Cover {
        Rect place;
        uint32_t order; // of its quad, in the indices
    };
    struct MaskEntry {
        const Mask* mask;
        uint32_t parent;
        uint16_t depth;
    };

    // A `SortingGroup` above the object decides how far away it counts as.
    void Visit(const SceneObject& object, uint32_t mask, std::optional<float> groupDistance);
    void EnterMask(uint32_t mask);
    void DrawMasks(uint32_t mask);
    void Extend(const Material& material, size_t indexCount);
    void FindCovers(const Rect& view, float pixel);
    void KeepSeenParts(const Material& material, uint32_t firstVertex, uint32_t order, const Rect& view, float pixel);
    static bool IsQuad(std::span<const uint32_t> corners);
    Vertex* GrowVertices(size_t count);
    uint32_t* GrowIndices(size_t count);

    const Camera* m_camera = nullptr;
    Vector3 m_forward{0, 0, 1};
    std::vector<Item> m_items;
    std::vector<MaskEntry> m_masks;
    std::vector<Vertex> m_vertices; // longer than what is used, so that growing clears nothing
    std::vector<uint32_t> m_indices;
    size_t m_vertexCount = 0;
    size_t m_indexCount = 0;
    std::vector<Call> m_calls;
    uint32_t m_mask = 0;      // that the next triangles lie in
    uint32_t m_drawnMask = 0; // whose shapes the GPU holds by then
    bool m_paintsMask = false;

    std::vector<Cover> m_covers;
    std::vector<Rect> m_parts;
    std::vector<uint32_t> m_before; // the indices before hidden parts were removed
};
