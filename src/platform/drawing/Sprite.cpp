#include "platform/drawing/Sprite.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Transform.h"

#include <algorithm>

REGISTER_COMPONENT(Sprite)

namespace {

const SpriteArt NoArt;

float FractionOfWay(float value, float from, float to) { return to != from ? (value - from) / (to - from) : 0; }

// How the art is cut horizontally or vertically: one piece, or three if it has borders. Arguments are those of
// `SpriteArt`, except that the last two are the edges to which the art is stretched.
struct Pieces {
    float edges[4];                       // piece `i` reaches from edge `i` to the next
    float textureStart[3], textureEnd[3]; // the section of the texture that each piece shows
    int count = 1;

    Pieces(float coveredFrom, float coveredTo, float boundsFrom, float boundsTo, float borderFrom, float borderTo,
           float textureFrom, float textureTo, float from, float to)
    {
        const float ownSize = boundsTo - boundsFrom;
        const float size = to - from;
        textureStart[0] = textureFrom;
        if (borderFrom + borderTo <= 0 || ownSize <= 0) {
            const float scale = ownSize > 0 ? size / ownSize : 1;
            edges[0] = from + (coveredFrom - boundsFrom) * scale;
            edges[1] = to + (coveredTo - boundsTo) * scale;
            textureEnd[0] = textureTo;
            return;
        }
        // A size too small for both borders shrinks them.
        const float scale = std::min(1.0f, size / (borderFrom + borderTo));
        const auto textureAt = [&](float position) {
            return Lerp(textureFrom, textureTo, FractionOfWay(position, coveredFrom, coveredTo));
        };
        count = 3;
        edges[0] = from + (coveredFrom - boundsFrom) * scale;
        edges[1] = from + borderFrom * scale;
        edges[2] = to - borderTo * scale;
        edges[3] = to + (coveredTo - boundsTo) * scale;
        // Where the middle is smaller than in the art, it is cut off: to squeeze it would blur it.
        const float middle = std::min(edges[2] - edges[1], ownSize - borderFrom - borderTo);
        textureEnd[0] = textureStart[1] = textureAt(boundsFrom + borderFrom);
        textureEnd[1] = textureAt(boundsFrom + borderFrom + middle);
        textureStart[2] = textureAt(boundsTo - borderTo);
        textureEnd[2] = textureTo;
    }
};

} // namespace

void Sprite::SetSprite(std::string_view name)
{
    if (m_sprite && m_sprite->name == name) return;
    m_sprite = SpriteArt::FindOrPlaceholder(name);
}

std::string_view Sprite::GetSprite() const { return Art().name; }
const SpriteArt& Sprite::Art() const { return m_sprite ? *m_sprite : NoArt; }
Bounds Sprite::GetLocalBounds() const { return Art().bounds; }
void Sprite::Draw(DrawList& list) const { DrawStretched(list, Art().bounds); }

void Sprite::DrawStretched(DrawList& list, const Rect& rect) const
{
    if (!m_sprite || rect.Width() <= 0 || rect.Height() <= 0) return;
    const SpriteArt& art = *m_sprite;
    const Pieces x(art.covered.left, art.covered.right, art.bounds.left, art.bounds.right, art.borders.left,
                   art.borders.right, art.texture.left, art.texture.right, rect.left, rect.right);
    const Pieces y(art.covered.bottom, art.covered.top, art.bounds.bottom, art.bounds.top, art.borders.bottom,
                   art.borders.top, art.texture.bottom, art.texture.top, rect.bottom, rect.top);

    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Vector3 right(world[0]), up(world[1]), origin(world[3]);
    const uint32_t color = PackColor(VertexColor());
    const uint32_t normal = PackNormal({0, 0, -1});
    Vertex* vertex = list.AddQuads(GetSharedMaterial(), static_cast<size_t>(x.count * y.count));
    const auto put = [&](int column, float u, int row, float v) {
        *vertex++ = {origin + right * x.edges[column] + up * y.edges[row], {u, v, art.number}, color, normal};
    };
    for (int row = 0; row < y.count; ++row) {
        for (int column = 0; column < x.count; ++column) {
            put(column, x.textureStart[column], row, y.textureStart[row]);
            put(column, x.textureStart[column], row + 1, y.textureEnd[row]);
            put(column + 1, x.textureEnd[column], row + 1, y.textureEnd[row]);
            put(column + 1, x.textureEnd[column], row, y.textureStart[row]);
        }
    }
}
