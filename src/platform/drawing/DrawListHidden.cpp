#include "platform/drawing/DrawList.h"
#include "platform/drawing/SpriteArt.h"

#include <algorithm>
#include <array>
#include <cmath>

// What nobody sees needn't be painted: what lies outside the picture, what is transparent, and above all what other
// things hide, as tiles hide their squares, squares the board, and the board the scenery.

namespace {

constexpr float WorthCutting = 300; // pixels
constexpr size_t MostParts = 1000;  // of one quad
constexpr uint32_t Alpha = 0xFF000000;

Rect Overlap(const Rect& a, const Rect& b)
{
    return {std::max(a.left, b.left), std::max(a.bottom, b.bottom), std::min(a.right, b.right), std::min(a.top, b.top)};
}
bool IsEmpty(const Rect& rect) { return rect.left >= rect.right || rect.bottom >= rect.top; }

bool IsPlain(const Material& material)
{
    return material.GetShaderName() == "sprite" && material.GetBlend() == BlendMode::Normal && !material.GetDepthTest();
}

// The rectangle that the quad covers, if its edges are vertical and horizontal; else an empty one.
Rect PlaceOf(const Vertex* corners)
{
    const Vector3 &a = corners[0].position, &b = corners[1].position, &c = corners[2].position,
                  &d = corners[3].position;
    return a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y ? Rect{a.x, a.y, c.x, c.y} : Rect{};
}

// Whether the quad is flat, has one colour, and shows its art upright, so that any part of it follows from two opposite
// corners. What was turned over is hardly ever quite flat again.
bool IsEven(const Vertex* corners)
{
    constexpr float Flat = 0.01f;
    const Vertex &a = corners[0], &b = corners[1], &c = corners[2], &d = corners[3];
    return a.uv.x == b.uv.x && b.uv.y == c.uv.y && c.uv.x == d.uv.x && d.uv.y == a.uv.y && a.color == b.color &&
           a.color == c.color && a.color == d.color && std::abs(a.position.z - c.position.z) < Flat &&
           std::abs(a.position.z - b.position.z) < Flat;
}

// Which part of the way from `from` to `to` lies between two values: 0 … 1, or an empty range.
struct Part {
    float start = 0, end = 1;

    Part(float from, float to, float least, float most)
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
    const bool seesFlat = m[0].y == 0 && m[1].x == 0 && m[2].x == 0 && m[2].y == 0 && m[0].w == 0 && m[1].w == 0 &&
                          m[2].w == 0 && m[0].x > 0 && m[1].y > 0;
    if (!seesFlat) return;
    const Rect view{(-1 - m[3].x) / m[0].x, (-1 - m[3].y) / m[1].y, (1 - m[3].x) / m[0].x, (1 - m[3].y) / m[1].y};
    const float pixel = view.Height() / pixels.y;

    FindCovers(view, pixel);
    m_before.swap(m_indices);
    m_indexCount = 0;
    for (Call& call : m_calls) {
        const std::span<const uint32_t> before(m_before.data() + call.firstIndex, call.indexCount);
        const auto order = call.firstIndex;
        call.firstIndex = static_cast<uint32_t>(m_indexCount);
        const bool mayDrop =
            call.kind == Call::Paint && call.material->GetShader() && !call.material->GetShader()->MovesVertices();
        for (size_t i = 0; i < before.size();) {
            const bool isQuad = mayDrop && IsQuad(before.subspan(i));
            if (isQuad)
                KeepSeenParts(*call.material, before[i], order + static_cast<uint32_t>(i), view, pixel);
            else
                std::copy_n(before.begin() + static_cast<ptrdiff_t>(i), 3, GrowIndices(3));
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

// The places where nothing below can be seen, in drawing order.
void DrawList::FindCovers(const Rect& view, float pixel)
{
    m_covers.clear();
    for (const Call& call : m_calls) {
        if (call.kind != Call::Paint || call.maskDepth > 0 || !IsPlain(*call.material) ||
            call.material->GetCull() == CullMode::Front)
            continue;
        for (uint32_t i = call.firstIndex; i + 6 <= call.firstIndex + call.indexCount; i += 3) {
            if (!IsQuad({m_indices.data() + i, 6})) continue;
            const Vertex* corners = &m_vertices[m_indices[i]];
            const Rect place = PlaceOf(corners);
            if (corners->uv.z < 0 || corners->color < Alpha || IsEmpty(place) || !IsEven(corners)) continue;

            // The colour of a pixel comes from several texels, so the edge of a solid part isn't solid.
            const Vector3 &lower = corners[0].uv, &upper = corners[2].uv;
            const float texels =
                std::max(std::abs(upper.x - lower.x) / place.Width(), std::abs(upper.y - lower.y) / place.Height()) *
                pixel;
            const float edge = 1.5f * std::exp2(std::ceil(std::log2(std::max(texels, 1.0f)) - 0.01f));
            for (const Rect& solid : SpriteArt::All()[static_cast<size_t>(corners->uv.z)].solid) {
                const Part x(lower.x, upper.x, solid.left + edge, solid.right - edge);
                const Part y(lower.y, upper.y, solid.top + edge, solid.bottom - edge);
                const Rect cover{Lerp(place.left, place.right, x.start), Lerp(place.bottom, place.top, y.start),
                                 Lerp(place.left, place.right, x.end), Lerp(place.bottom, place.top, y.end)};
                const Rect seen = Overlap(cover, view);
                if (!IsEmpty(seen) && seen.Width() * seen.Height() > WorthCutting * pixel * pixel)
                    m_covers.push_back({cover, i});
            }
            i += 3;
        }
    }
}

// Writes the quad again, without what isn't seen of it.
void DrawList::KeepSeenParts(const Material& material, uint32_t firstVertex, uint32_t order, const Rect& view,
                             float pixel)
{
    const std::array<Vertex, 4> corners{m_vertices[firstVertex], m_vertices[firstVertex + 1],
                                        m_vertices[firstVertex + 2], m_vertices[firstVertex + 3]};
    const auto isTransparent = [](const Vertex& corner) { return (corner.color & Alpha) == 0; };
    if (material.GetShader()->FadesWithVertices() && std::ranges::all_of(corners, isTransparent)) return;
    const auto keep = [&](uint32_t first) {
        uint32_t* index = GrowIndices(6);
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
            *index++ = first + corner;
    };
    const Rect place = PlaceOf(corners.data());
    const Vector3 up = corners[1].position - corners[0].position, across = corners[2].position - corners[0].position;
    const bool showsBack = up.x * across.y > up.y * across.x;
    if (showsBack && material.GetCull() == CullMode::Back) return;
    if (IsEmpty(place)) return keep(firstVertex);
    if (IsEmpty(Overlap(place, view))) return;

    const float least = WorthCutting * pixel * pixel;
    m_parts.assign(1, place);
    for (auto cover = m_covers.rbegin(); cover != m_covers.rend() && cover->order > order; ++cover) {
        const Rect hidden = Overlap(place, cover->place);
        if (IsEmpty(hidden) || (hidden.Width() * hidden.Height() < least && hidden != place)) continue;
        for (size_t i = m_parts.size(); i-- > 0;) {
            const Rect part = m_parts[i];
            const Rect gone = Overlap(part, hidden);
            if (IsEmpty(gone)) continue;
            m_parts[i] = m_parts.back();
            m_parts.pop_back();
            for (const Rect& left :
                 {Rect{part.left, part.bottom, part.right, gone.bottom},
                  Rect{part.left, gone.top, part.right, part.top}, Rect{part.left, gone.bottom, gone.left, gone.top},
                  Rect{gone.right, gone.bottom, part.right, gone.top}})
                if (!IsEmpty(left)) m_parts.push_back(left);
        }
        if (m_parts.empty()) return;
        if (m_parts.size() > MostParts) break;
    }
    if (m_parts.size() == 1 && m_parts[0] == place) return keep(firstVertex);
    if (!IsEven(corners.data())) return keep(firstVertex);

    for (const Rect& part : m_parts) {
        keep(static_cast<uint32_t>(m_vertexCount));
        Vertex* vertex = GrowVertices(4);
        const auto put = [&](float x, float y) {
            *vertex = corners[0];
            vertex->position.x = x;
            vertex->position.y = y;
            vertex->uv.x = Lerp(corners[0].uv.x, corners[2].uv.x, (x - place.left) / place.Width());
            vertex->uv.y = Lerp(corners[0].uv.y, corners[2].uv.y, (y - place.bottom) / place.Height());
            ++vertex;
        };
        put(part.left, part.bottom);
        put(part.left, part.top);
        put(part.right, part.top);
        put(part.right, part.bottom);
    }
}
