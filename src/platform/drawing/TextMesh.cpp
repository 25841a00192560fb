#include "platform/drawing/TextMesh.h"

#include "platform/drawing/DrawList.h"
#include "platform/drawing/Font.h"
#include "platform/objects/Transform.h"

#include <algorithm>

REGISTER_COMPONENT(TextMesh)

void TextMesh::SetText(std::string_view text)
{
    if (m_text == text) return;
    m_text = text;
    m_hasLayout = false;
    OnRefresh(*this);
}

TextStyle TextMesh::Style() const
{
    return {m_weight,    m_size,       {m_scale.x, m_scale.y}, m_anchor,
            m_wrapWidth, m_lineHeight, m_letterSpacing,        m_evenDigits};
}

const TextLayout& TextMesh::Layout() const
{
    // Clips write the published values without asking, so they are compared.
    const TextStyle style = Style();
    if (!m_hasLayout || m_layoutStyle != style) {
        m_layout = TextLayout(m_text, style);
        m_layoutStyle = style;
        m_hasLayout = true;
    }
    return m_layout;
}

void TextMesh::Draw(DrawList& list) const
{
    const TextLayout& layout = Layout();
    if (layout.letters.empty()) return;
    const Font& font = Font::Get();
    const Matrix4& world = GetTransform().GetWorldMatrix();
    const Vector3 right(world[0]), up(world[1]), origin(world[3]);
    const Vector2 size = m_size * Vector2(m_scale);
    const Color own = VertexColor();
    const uint32_t normal = PackNormal({0, 0, -1});
    const bool outlined = m_outline > 0 && m_size > 0;

    Vertex* vertex = list.AddQuads(GetSharedMaterial(), layout.letters.size() * (outlined ? 2 : 1));
    const auto draw = [&](float source, auto&& colorOf) {
        for (const TextLayout::Letter& letter : layout.letters) {
            const Font::Glyph& glyph = font.GetGlyph(letter.glyph);
            const uint32_t color = PackColor(colorOf(letter));
            const auto put = [&](float x, float y, float u, float v) {
                *vertex++ = {origin + right * (letter.position.x + x * size.x) + up * (letter.position.y + y * size.y),
                             {u, v, source - glyph.layer},
                             color,
                             normal};
            };
            put(glyph.left, glyph.bottom, glyph.uvLeft, glyph.uvBottom);
            put(glyph.left, glyph.top, glyph.uvLeft, glyph.uvTop);
            put(glyph.right, glyph.top, glyph.uvRight, glyph.uvTop);
            put(glyph.right, glyph.bottom, glyph.uvRight, glyph.uvBottom);
        }
    };
    if (outlined) {
        const float bolder = std::min(m_outline / m_size / font.GetSoftEdge(), 0.9f);
        const Color color = m_outlineColor.WithAlpha(m_outlineColor.a * own.a);
        draw(Vertex::FromFont - bolder, [&](const TextLayout::Letter&) { return color; });
    }
    draw(Vertex::FromFont, [&](const TextLayout::Letter& letter) {
        return letter.hasOwnColor ? letter.color.WithAlpha(letter.color.a * own.a) : own;
    });
}
