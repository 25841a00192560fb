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

// A corner of a triangle. Sprites, texts, particles and meshes all have this format, so that they can share draw calls.
struct Vertex {
    Vector3 position; // in the world
    Vector3 uv;       // a point of a picture: z chooses the picture, x and y are the point's coordinates in it
    uint32_t color;   // from `PackColor`; not premultiplied by its alpha
    uint32_t normal;  // from `PackNormal`

    // `uv.z` is `SpriteArt::number`, from 0 on, with x and y in the sprite's texels, or one of these:
    static constexpr float FromMaterial = -1; // the material's "_MainTex", with x and y from 0 to 1; white without one
    // The font's picture, with x and y in its texels. Subtract the letter's `Font::Glyph::layer`, a whole number, and,
    // to draw the letter bolder, a fraction: the part of its soft edge that becomes solid.
    static constexpr float FromFont = -2;
    static constexpr float BoldestLetter = 0.9f; // the largest such fraction: at 1 it would be the next layer
};
uint32_t PackColor(Color color);
uint32_t PackNormal(Vector3 normal);

// What one camera draws: triangles in drawing order, and the draw calls that they are sent in. Renderers add to the
// list. No GPU is needed for that.
class DrawList {
public:
    struct Call {
        const Material* material;
        uint32_t firstIndex;
        uint32_t indexCount;
        uint16_t maskDepth; // the call paints only where that many masks overlap
        enum Kind : uint8_t { Paint, ClearMasks, AddMask } kind;
    };

    // Adds quads and returns their vertices, which the caller must fill in before it adds more: four for each quad, in
    // the order lower left, upper left, upper right, lower right.
    Vertex* AddQuads(const Material& material, size_t count);
    // Adds a mesh and returns its vertices, which the caller must fill in before it adds more. `triangles` holds
    // indices of these vertices, from 0 on.
    Vertex* AddMesh(const Material& material, size_t vertexCount, std::span<const uint32_t> triangles);

    // Replaces the content of the list by everything that the camera draws now.
    void Collect(const Camera& camera);

    // Removes what can't be seen in a picture of that many pixels. Of a quad that is partly hidden, the visible parts
    // stay, as quads of their own.
    void DropHidden(const Matrix4& viewProjection, Vector2 pixels);

    std::span<const Vertex> Vertices() const { return {m_vertices.data(), m_vertexCount}; }
    std::span<const uint32_t> Indices() const { return {m_indices.data(), m_indexCount}; }
    const std::vector<Call>& Calls() const { return m_calls; }

private:
    // In this class, the number of a mask is its index in `m_masks` + 1, or 0 for none.

    struct Item {
        uint64_t order;     // the smallest is drawn first
        uint32_t treeIndex; // the position in the tree of objects, which decides between equal orders
        uint32_t mask;      // the number of the innermost mask around the renderer
        const Renderer* renderer;

        bool operator<(const Item& other) const
        {
            return order != other.order ? order < other.order : treeIndex < other.treeIndex;
        }
    };
    // A rectangle that hides all that was drawn there before.
    struct Cover {
        Rect area;
        uint32_t firstIndex; // where the covering quad begins in `m_indices`: it hides only what comes before
    };
    struct MaskEntry {
        const Mask* mask;
        uint32_t parent; // the number of the mask around this one
        uint16_t depth;  // 1 for a mask that is in no other
    };

    // Adds the renderers of the object and of all objects below it to `m_items`. In a `SortingGroup`, all of them count
    // as being at the group's distance from the camera.
    void CollectItems(const SceneObject& object, uint32_t mask, std::optional<float> groupDistance);
    void EnterMask(uint32_t mask);
    void DrawMaskShapes(uint32_t mask);
    void ExtendCalls(const Material& material, size_t indexCount);
    void FindCovers(const Rect& view, float pixelSize);
    void AddVisibleParts(const Material& material, uint32_t firstVertex, uint32_t firstIndex, const Rect& view,
                         float pixelSize);
    static bool IsQuad(std::span<const uint32_t> corners);
    Vertex* GrowVertices(size_t count);
    uint32_t* GrowIndices(size_t count);

    const Camera* m_camera = nullptr;
    Vector3 m_forward{0, 0, 1};
    std::vector<Item> m_items;
    std::vector<MaskEntry> m_masks;
    // Only the first `m_vertexCount` and `m_indexCount` elements are in use. The lists never shrink: growing them again
    // would cost time, since a vector clears the elements that it adds.
    std::vector<Vertex> m_vertices;
    std::vector<uint32_t> m_indices;
    size_t m_vertexCount = 0;
    size_t m_indexCount = 0;
    std::vector<Call> m_calls;
    uint32_t m_mask = 0;         // the number of the mask around the triangles that are added next
    uint32_t m_paintedMask = 0;  // the number of the mask whose shape was added last
    bool m_isAddingMask = false; // the triangles that are added next are a mask's shape

    std::vector<Cover> m_covers;
    std::vector<Rect> m_visibleParts;   // of one quad
    std::vector<uint32_t> m_allIndices; // as they were before hidden parts were removed
};
