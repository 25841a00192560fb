#include "platform/drawing/Sprite.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Transform.h"

#include <algorithm>

REGISTER_COMPONENT(Sprite)

namespace {

const SpriteArt NoArt;

float FractionOfWay(float value, float from, float to) { return to != from ? (value - from) / (to - from) : 0; }

struct Range {
    float from, to;
    float Size() const { return to - from; }
};

// How the art is cut horizontally or vertically: into one piece, or into three if it has borders. The art is stretched
// to the range `target`. The others are from `SpriteArt`: `bounds` is the whole drawing, `covered` the part of it that
// isn't empty, and `texels` the same part in the picture.
struct Pieces {
    float edges[4];                       // piece `i` reaches from edge `i` to the next
    float textureStart[3], textureEnd[3]; // the section of the texture that each piece shows
    int count = 1;

    Pieces(Range covered, Range bounds, Range borders, Range texels, Range target)
    {
        textureStart[0] = texels.from;
        if (borders.from + borders.to <= 0 || bounds.Size() <= 0) {
            const float scale = bounds.Size() > 0 ? target.Size() / bounds.Size() : 1;
            edges[0] = target.from + (covered.from - bounds.from) * scale;
            edges[1] = target.to + (covered.to - bounds.to) * scale;
            textureEnd[0] = texels.to;
            return;
        }
        // A target that is too small for both borders shrinks them.
        const float scale = std::min(1.0f, target.Size() / (borders.from + borders.to));
        const auto textureAt = [&](float position) {
            return Lerp(texels.from, texels.to, FractionOfWay(position, covered.from, covered.to));
        };
        count = 3;
        edges[0] = target.from + (covered.from - bounds.from) * scale;
        edges[1] = target.from + borders.from * scale;
        edges[2] = target.to - borders.to * scale;
        edges[3] = target.to + (covered.to - bounds.to) * scale;
        // Where the middle is smaller than in the art, it is cut off: to squeeze it would blur it.
        const float middle = std::min(edges[2] - edges[1], bounds.Size() - borders.from - borders.to);
        textureEnd[0] = textureStart[1] = textureAt(bounds.from + borders.from);
        textureEnd[1] = textureAt(bounds.from + borders.from + middle);
        textureStart[2] = textureAt(bounds.to - borders.to);
        textureEnd[2] = texels.to;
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
    const Pieces x({art.covered.left, art.covered.right}, {art.bounds.left, art.bounds.right},
                   {art.borders.left, art.borders.right}, {art.texels.left, art.texels.right}, {rect.left, rect.right});
    const Pieces y({art.covered.bottom, art.covered.top}, {art.bounds.bottom, art.bounds.top},
                   {art.borders.bottom, art.borders.top}, {art.texels.bottom, art.texels.top}, {rect.bottom, rect.top});

    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Vector3 right(world[0]), up(world[1]), origin(world[3]);
    const uint32_t color = PackColor(VertexColor());
    const uint32_t normal = PackNormal({0, 0, -1}); // towards the viewer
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
