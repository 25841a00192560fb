#include "platform/drawing/Sprite.h"

#include "platform/drawing/DrawList.h"
#include "platform/objects/Transform.h"

#include <algorithm>

namespace {

const SpriteArt NoArt;

float Part(float value, float from, float to) { return to != from ? (value - from) / (to - from) : 0; }

// Four lines across the art, in one direction: its edges, and where its borders end.
struct Lines {
    float place[4];
    float texture[4];
    int count = 2;

    Lines(float coveredFrom, float coveredTo, float boundsFrom, float boundsTo, float borderFrom, float borderTo,
          float textureFrom, float textureTo, float from, float to)
    {
        const float natural = boundsTo - boundsFrom;
        const float size = to - from;
        if (borderFrom + borderTo <= 0 || natural <= 0) {
            const float scale = natural > 0 ? size / natural : 1;
            place[0] = from + (coveredFrom - boundsFrom) * scale;
            place[1] = to + (coveredTo - boundsTo) * scale;
            texture[0] = textureFrom;
            texture[1] = textureTo;
            return;
        }
        // A size too small for both borders shrinks them.
        const float scale = std::min(1.0f, size / (borderFrom + borderTo));
        const auto textureAt = [&](float at) { return Lerp(textureFrom, textureTo, Part(at, coveredFrom, coveredTo)); };
        count = 4;
        place[0] = from + (coveredFrom - boundsFrom) * scale;
        place[1] = from + borderFrom * scale;
        place[2] = to - borderTo * scale;
        place[3] = to + (coveredTo - boundsTo) * scale;
        texture[0] = textureFrom;
        texture[1] = textureAt(boundsFrom + borderFrom);
        texture[2] = textureAt(boundsTo - borderTo);
        texture[3] = textureTo;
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
    const Lines x(art.covered.left, art.covered.right, art.bounds.left, art.bounds.right, art.borders.left,
                  art.borders.right, art.texture.left, art.texture.right, rect.left, rect.right);
    const Lines y(art.covered.bottom, art.covered.top, art.bounds.bottom, art.bounds.top, art.borders.bottom,
                  art.borders.top, art.texture.bottom, art.texture.top, rect.bottom, rect.top);

    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Vector3 right(world[0]), up(world[1]), origin(world[3]);
    const uint32_t color = PackColor(VertexColor());
    const uint32_t normal = PackNormal({0, 0, -1});
    Vertex* vertex = list.AddQuads(GetSharedMaterial(), static_cast<size_t>((x.count - 1) * (y.count - 1)));
    for (int row = 0; row + 1 < y.count; ++row) {
        for (int column = 0; column + 1 < x.count; ++column) {
            const auto put = [&](int i, int j) {
                *vertex++ = {origin + right * x.place[i] + up * y.place[j],
                             {x.texture[i], y.texture[j], art.page},
                             color,
                             normal};
            };
            put(column, row);
            put(column, row + 1);
            put(column + 1, row + 1);
            put(column + 1, row);
        }
    }
}
