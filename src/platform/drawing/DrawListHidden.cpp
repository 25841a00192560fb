#include "platform/drawing/DrawList.h"
#include "platform/drawing/SpriteArt.h"

#include <algorithm>
#include <array>
#include <cmath>

// Removes what needn't be painted because nobody sees it: what is outside the picture, what is transparent, and above
// all what other things hide, as tiles hide their squares, squares the board, and the board the background.

namespace {

constexpr float MinHiddenArea = 300;       // pixels: cutting away less than this takes longer than painting it
constexpr size_t MostParts = 1000;         // a quad that is in more parts isn't cut any further
constexpr uint32_t AlphaBits = 0xFF000000; // of a packed colour: the highest, so all opaque colours are at least this

Rect Overlap(const Rect& a, const Rect& b)
{
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}
bool IsEmpty(const Rect& rect) { return rect.left >= rect.right || rect.bottom >= rect.top; }

// Whether the material shows sprites as they are, so that their solid parts hide what is below.
bool IsPlain(const Material& material)
{
    return material.GetShaderName() == "sprite" && material.GetBlend() == BlendMode::Normal && !material.GetDepthTest();
}

// Returns the rectangle that the quad covers, or an empty one if its edges aren't vertical and horizontal.
Rect AreaOf(const Vertex* corners)
{
    const Vector3 &a = corners[0].position, &b = corners[1].position, &c = corners[2].position,
                  &d = corners[3].position;
    return a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y ? Rect{a.x, a.y, c.x, c.y} : Rect{};
}

// Whether the quad is flat, has one colour, and shows its art upright. Any part of it can then be calculated from two
// opposite corners.
bool IsUniform(const Vertex* corners)
{
    constexpr float Flat = 0.01f; // the corners of a card that has been turned over don't lie at quite the same depth
    const Vertex &a = corners[0], &b = corners[1], &c = corners[2], &d = corners[3];
    return a.uv.x == b.uv.x && b.uv.y == c.uv.y && c.uv.x == d.uv.x && d.uv.y == a.uv.y && a.color == b.color &&
           a.color == c.color && a.color == d.color && std::abs(a.position.z - c.position.z) < Flat &&
           std::abs(a.position.z - b.position.z) < Flat;
}

// The part of a quad's width or height, from the fraction `start` to the fraction `end`, that shows the art between the
// texels `least` and `most`. The quad shows the art from texel `from` to texel `to`. If no part of the quad shows that
// art, `end` isn't greater than `start`.
struct Section {
    float start = 0, end = 1;

    Section(float from, float to, float least, float most)
    {
        if (from == to) {
            if (from < least || from > most) end = 0;
            return;
        }
        start = (least - from) / (to - from);
        end = (most - from) / (to - from);
        if (start > end) std::swap(start, end);
        start = std::max(start, 0.0f);
        end = std::min(end, 1.0f);
    }
};

} // namespace

void DrawList::DropHidden(const Matrix4& viewProjection, Vector2 pixels)
{
    const Matrix4& m = viewProjection;
    // A camera that is tilted or has perspective sees no plain rectangles: then nothing is removed.
    const bool looksStraightAhead = m[0].y == 0 && m[1].x == 0 && m[2].x == 0 && m[2].y == 0 && m[0].w == 0 &&
                                    m[1].w == 0 && m[2].w == 0 && m[0].x > 0 && m[1].y > 0;
    if (!looksStraightAhead) return;
    // The visible area of the world, from the inverse of the matrix.
    const Rect view{(-1 - m[3].x) / m[0].x, (-1 - m[3].y) / m[1].y, (1 - m[3].x) / m[0].x, (1 - m[3].y) / m[1].y};
    const float pixelSize = view.Height() / pixels.y;

    FindCovers(view, pixelSize);
    m_allIndices.swap(m_indices);
    m_indexCount = 0;
    for (Call& call : m_calls) {
        const std::span<const uint32_t> indices(m_allIndices.data() + call.firstIndex, call.indexCount);
        const auto firstIndex = call.firstIndex;
        call.firstIndex = static_cast<uint32_t>(m_indexCount);
        const bool mayDrop =
            call.kind == Call::Paint && call.material->GetShader() && !call.material->GetShader()->MovesVertices();
        for (size_t i = 0; i < indices.size();) {
            const bool isQuad = mayDrop && IsQuad(indices.subspan(i));
            if (isQuad)
                AddVisibleParts(*call.material, indices[i], firstIndex + static_cast<uint32_t>(i), view, pixelSize);
            else
                std::copy_n(indices.begin() + static_cast<ptrdiff_t>(i), 3, GrowIndices(3));
            i += isQuad ? 6 : 3;
        }
        call.indexCount = static_cast<uint32_t>(m_indexCount) - call.firstIndex;
    }
    std::erase_if(m_calls, [](const Call& call) { return call.kind == Call::Paint && call.indexCount == 0; });
}

// Whether the indices begin with a quad as `AddQuads` writes it.
bool DrawList::IsQuad(std::span<const uint32_t> corners)
{
    if (corners.size() < 6) return false;
    const uint32_t first = corners[0];
    return corners[1] == first + 1 && corners[2] == first + 2 && corners[3] == first && corners[4] == first + 2 &&
           corners[5] == first + 3;
}

// Finds the areas where solid parts of sprites hide all that was drawn before, in drawing order.
void DrawList::FindCovers(const Rect& view, float pixelSize)
{
    m_covers.clear();
    for (const Call& call : m_calls) {
        if (call.kind != Call::Paint || call.maskDepth > 0 || !IsPlain(*call.material) ||
            call.material->GetCull() == CullMode::Front) // shows only the backs of sprites
            continue;
        for (uint32_t i = call.firstIndex; i + 6 <= call.firstIndex + call.indexCount; i += 3) {
            if (!IsQuad({m_indices.data() + i, 6})) continue;
            const Vertex* corners = &m_vertices[m_indices[i]];
            const Rect area = AreaOf(corners);
            // Only an upright, opaque sprite hides things. `uv.z` is the number of the sprite's art, or negative for a
            // letter or a material's texture.
            if (corners->uv.z < 0 || corners->color < AlphaBits || IsEmpty(area) || !IsUniform(corners)) continue;

            // A pixel's colour is mixed from several texels. Near the edge of a solid part, some may be transparent: so
            // 1.5 texels of the smallest mipmap that the GPU reads there count as not solid.
            const Vector3 &lower = corners[0].uv, &upper = corners[2].uv;
            const float texelsPerPixel =
                std::max(std::abs(upper.x - lower.x) / area.Width(), std::abs(upper.y - lower.y) / area.Height()) *
                pixelSize;
            constexpr float Rounding = 0.01f; // an error as small as this mustn't choose the next mipmap
            const float edge = 1.5f * std::exp2(std::ceil(std::log2(std::max(texelsPerPixel, 1.0f)) - Rounding));
            for (const Rect& solid : SpriteArt::All()[static_cast<size_t>(corners->uv.z)].solid) {
                const Section x(lower.x, upper.x, solid.left + edge, solid.right - edge);
                const Section y(lower.y, upper.y, solid.top + edge, solid.bottom - edge); // y runs down in the art
                const Rect cover{Lerp(area.left, area.right, x.start), Lerp(area.bottom, area.top, y.start),
                                 Lerp(area.left, area.right, x.end), Lerp(area.bottom, area.top, y.end)};
                const Rect seen = Overlap(cover, view);
                if (!IsEmpty(seen) && seen.Width() * seen.Height() > MinHiddenArea * pixelSize * pixelSize)
                    m_covers.push_back({cover, i});
            }
            i += 3; // the quad's second triangle
        }
    }
}

// Adds indices for the parts of a quad that can be seen: for the quad itself, or for new, smaller quads. `firstIndex`
// is where the quad began before anything was removed: only covers behind that index are drawn later, and hide it.
void DrawList::AddVisibleParts(const Material& material, uint32_t firstVertex, uint32_t firstIndex, const Rect& view,
                               float pixelSize)
{
    const std::array<Vertex, 4> corners{m_vertices[firstVertex], m_vertices[firstVertex + 1],
                                        m_vertices[firstVertex + 2], m_vertices[firstVertex + 3]};
    const auto isTransparent = [](const Vertex& corner) { return (corner.color & AlphaBits) == 0; };
    // Such a shader paints nothing where the vertices are transparent.
    if (material.GetShader()->FadesWithVertices() && std::ranges::all_of(corners, isTransparent)) return;
    const auto addQuad = [&](uint32_t first) {
        uint32_t* index = GrowIndices(6);
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
            *index++ = first + corner;
    };
    const Rect area = AreaOf(corners.data());
    const Vector3 up = corners[1].position - corners[0].position, across = corners[2].position - corners[0].position;
    const bool showsBack = up.x * across.y > up.y * across.x;
    if (showsBack && material.GetCull() == CullMode::Back) return;
    if (IsEmpty(area)) return addQuad(firstVertex); // tilted or mirrored: stays whole
    if (IsEmpty(Overlap(area, view))) return;

    const float minHidden = MinHiddenArea * pixelSize * pixelSize;
    m_visibleParts.assign(1, area);
    for (auto cover = m_covers.rbegin(); cover != m_covers.rend() && cover->firstIndex > firstIndex; ++cover) {
        const Rect hidden = Overlap(area, cover->area);
        // Cutting away a small part isn't worth it, but a small quad that is hidden as a whole is dropped.
        if (IsEmpty(hidden) || (hidden.Width() * hidden.Height() < minHidden && hidden != area)) continue;
        for (size_t i = m_visibleParts.size(); i-- > 0;) {
            const Rect part = m_visibleParts[i];
            const Rect cut = Overlap(part, hidden);
            if (IsEmpty(cut)) continue;
            m_visibleParts[i] = m_visibleParts.back();
            m_visibleParts.pop_back();
            // What remains of the part below, above, to the left and to the right of the cut.
            for (const Rect& rest :
                 {Rect{part.left, part.bottom, part.right, cut.bottom}, Rect{part.left, cut.top, part.right, part.top},
                  Rect{part.left, cut.bottom, cut.left, cut.top}, Rect{cut.right, cut.bottom, part.right, cut.top}})
                if (!IsEmpty(rest)) m_visibleParts.push_back(rest);
        }
        if (m_visibleParts.empty()) return;
        if (m_visibleParts.size() > MostParts) break;
    }
    if (m_visibleParts.size() == 1 && m_visibleParts[0] == area) return addQuad(firstVertex);
    if (!IsUniform(corners.data())) return addQuad(firstVertex);

    for (const Rect& part : m_visibleParts) {
        addQuad(static_cast<uint32_t>(m_vertexCount));
        Vertex* vertex = GrowVertices(4);
        const auto put = [&](float x, float y) {
            *vertex = corners[0];
            vertex->position.x = x;
            vertex->position.y = y;
            vertex->uv.x = Lerp(corners[0].uv.x, corners[2].uv.x, (x - area.left) / area.Width());
            vertex->uv.y = Lerp(corners[0].uv.y, corners[2].uv.y, (y - area.bottom) / area.Height());
            ++vertex;
        };
        put(part.left, part.bottom);
        put(part.left, part.top);
        put(part.right, part.top);
        put(part.right, part.bottom);
    }
}
