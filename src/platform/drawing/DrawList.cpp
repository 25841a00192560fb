#include "platform/drawing/DrawList.h"

#include "platform/drawing/Camera.h"
#include "platform/drawing/Mask.h"
#include "platform/drawing/Renderer.h"
#include "platform/drawing/SortingGroup.h"
#include "platform/objects/Scenes.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

// Returns a number that says when the renderer is drawn, the smallest first. It compares the sorting layer, then the
// sorting order, then the distance, where the farthest comes first.
uint64_t OrderOf(const Renderer& renderer, float distance)
{
    const auto layer = static_cast<uint64_t>(renderer.SortingLayerRank());
    const auto order = static_cast<uint64_t>(std::clamp(renderer.GetSortingOrder(), -32768, 32767) + 32768);
    // Turns the distance into an integer that is the greater, the greater the distance. Adding 0 makes a 0 of a -0.
    const auto bits = std::bit_cast<uint32_t>(distance + 0.0f);
    const uint32_t rank = bits >> 31 ? ~bits : bits | 0x80000000u;
    return layer << 48 | order << 32 | ~rank;
}

} // namespace

uint32_t PackColor(Color color)
{
    const auto part = [](float value) { return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}

uint32_t PackNormal(Vector3 normal)
{
    const float length = std::sqrt(normal.x * normal.x + normal.y * normal.y + normal.z * normal.z);
    const float scale = length > 0 ? 127 / length : 0; // to the range of a signed byte
    const auto part = [&](float value) { return static_cast<uint32_t>(static_cast<int>(value * scale)) & 255; };
    return part(normal.x) | part(normal.y) << 8 | part(normal.z) << 16;
}

void DrawList::Collect(const Camera& camera)
{
    m_camera = &camera;
    const Matrix4 view = camera.GetViewMatrix();
    m_forward = {view[0].z, view[1].z, view[2].z};
    m_items.clear();
    m_masks.clear();
    m_calls.clear();
    m_vertexCount = m_indexCount = 0;
    m_mask = m_paintedMask = 0;

    for (const auto& root : Scenes::Roots())
        CollectItems(*root, 0, {}); // in no mask and no sorting group
    if (!std::is_sorted(m_items.begin(), m_items.end())) std::sort(m_items.begin(), m_items.end());
    for (const Item& item : m_items) {
        EnterMask(item.mask);
        item.renderer->Draw(*this);
    }
}

// `mask` is the number of the innermost mask around the object: its index in `m_masks` + 1, or 0 for none.
void DrawList::CollectItems(const SceneObject& object, uint32_t mask, std::optional<float> groupDistance)
{
    if (!object.IsActive()) return;
    for (const Mask* active : Mask::Active()) { // a mask around this object also holds all objects below it
        if (&active->GetTarget() != &object) continue;
        m_masks.push_back({active, mask, static_cast<uint16_t>(mask ? m_masks[mask - 1].depth + 1 : 1)});
        mask = static_cast<uint32_t>(m_masks.size());
    }
    if (!object.Components().empty() && m_camera->Draws(object.GetLayer())) {
        const float distance =
            groupDistance ? *groupDistance : glm::dot(m_forward, Vector3(object.GetTransform().GetWorldMatrix()[3]));
        for (const auto& component : object.Components()) {
            if (!component->IsActiveAndEnabled()) continue;
            if (component->GetType().Is(KeyOf<SortingGroup>())) groupDistance = distance;
            if (!component->GetType().Is(KeyOf<Renderer>())) continue;
            const auto& renderer = static_cast<const Renderer&>(*component);
            m_items.push_back({OrderOf(renderer, distance), static_cast<uint32_t>(m_items.size()), mask, &renderer});
        }
    }
    for (size_t i = 0; i < object.GetChildCount(); ++i)
        CollectItems(object.GetChild(i), mask, groupDistance);
}

// What is added from now on is visible only inside the mask, or everywhere if `mask` is 0. A mask's shape stays in the
// GPU's stencil buffer until another mask replaces it, so a mask that is entered again needn't be drawn again.
void DrawList::EnterMask(uint32_t mask)
{
    if (mask != 0 && mask != m_paintedMask) {
        m_calls.push_back({nullptr, 0, 0, 0, Call::ClearMasks}); // has no material and no triangles
        DrawMaskShapes(mask);
        m_paintedMask = mask;
    }
    m_mask = mask;
}

// Adds the shapes of the mask and of all masks around it, the outermost first. Changes `m_mask`.
void DrawList::DrawMaskShapes(uint32_t mask)
{
    const MaskEntry entry = m_masks[mask - 1];
    if (entry.parent) DrawMaskShapes(entry.parent);
    m_mask = entry.parent;
    m_isAddingMask = true;
    entry.mask->Draw(*this);
    m_isAddingMask = false;
}

Vertex* DrawList::AddQuads(const Material& material, size_t count)
{
    ExtendCalls(material, count * 6);
    auto first = static_cast<uint32_t>(m_vertexCount);
    uint32_t* index = GrowIndices(count * 6);
    for (size_t i = 0; i < count; ++i, first += 4)
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) // of the quad's two triangles
            *index++ = first + corner;
    return GrowVertices(count * 4);
}

Vertex* DrawList::AddMesh(const Material& material, size_t vertexCount, std::span<const uint32_t> triangles)
{
    ExtendCalls(material, triangles.size());
    const auto first = static_cast<uint32_t>(m_vertexCount);
    uint32_t* index = GrowIndices(triangles.size());
    for (const uint32_t corner : triangles)
        *index++ = first + corner;
    return GrowVertices(vertexCount);
}

// Adds the next indices to the last draw call, or to a new one if they have to be painted differently.
void DrawList::ExtendCalls(const Material& material, size_t indexCount)
{
    const auto kind = m_isAddingMask ? Call::AddMask : Call::Paint;
    const uint16_t depth = m_mask ? m_masks[m_mask - 1].depth : 0;
    if (!m_calls.empty()) {
        Call& last = m_calls.back();
        if (kind == Call::Paint && last.kind == kind && last.maskDepth == depth &&
            last.material->CanBatchWith(material)) {
            last.indexCount += static_cast<uint32_t>(indexCount);
            return;
        }
    }
    m_calls.push_back({&material, static_cast<uint32_t>(m_indexCount), static_cast<uint32_t>(indexCount), depth, kind});
}

Vertex* DrawList::GrowVertices(size_t count)
{
    const size_t first = m_vertexCount;
    m_vertexCount += count;
    if (m_vertexCount > m_vertices.size()) m_vertices.resize(m_vertexCount * 2);
    return m_vertices.data() + first;
}

uint32_t* DrawList::GrowIndices(size_t count)
{
    const size_t first = m_indexCount;
    m_indexCount += count;
    if (m_indexCount > m_indices.size()) m_indices.resize(m_indexCount * 2);
    return m_indices.data() + first;
}
