#include "platform/drawing/TextMesh.h"

#include "platform/drawing/DrawList.h"
#include "platform/drawing/Font.h"
#include "platform/objects/Transform.h"

#include <glm/common.hpp>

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
    // Clips change the published fields without calling a setter, so the style has to be compared.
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
    const Vector3 xAxis(world[0]), yAxis(world[1]), origin(world[3]);
    const Vector2 size = m_size * Vector2(m_scale);
    const Color meshColor = VertexColor();
    const uint32_t normal = PackNormal({0, 0, -1}); // towards the viewer
    const bool outlined = m_outline > 0 && m_size > 0;

    Vertex* vertex = list.AddQuads(GetSharedMaterial(), layout.letters.size() * (outlined ? 2 : 1));
    // Draws all letters, bolder by a part of their soft edge: 0 … `Vertex::BoldestLetter`.
    const auto draw = [&](float bolderBy, auto&& colorOf) {
        // Draws only as much of the letters' soft edge as can be seen.
        constexpr float Smoothing = 2.5f; // units
        const Vector2 trim = glm::max(font.GetSoftEdge() * (1 - bolderBy) - Smoothing / glm::abs(size), Vector2(0));
        const Vector2 texels = trim * static_cast<float>(Font::LetterSize);
        for (const TextLayout::Letter& letter : layout.letters) {
            const Font::Glyph& glyph = font.GetGlyph(letter.glyph);
            const uint32_t color = PackColor(colorOf(letter));
            // uv.z holds three things: that the picture is the font's, the letter's layer in it and, as a fraction, how
            // much bolder the letter is drawn.
            const auto put = [&](float x, float y, float u, float v) {
                *vertex++ = {origin + xAxis * (letter.position.x + x * size.x) +
                                 yAxis * (letter.position.y + y * size.y),
                             {u, v, Vertex::FromFont - glyph.layer - bolderBy},
                             color,
                             normal};
            };
            const float left = glyph.left + trim.x, right = glyph.right - trim.x;
            const float bottom = glyph.bottom + trim.y, top = glyph.top - trim.y; // y runs up, but down in the picture
            put(left, bottom, glyph.uvLeft + texels.x, glyph.uvBottom - texels.y);
            put(left, top, glyph.uvLeft + texels.x, glyph.uvTop + texels.y);
            put(right, top, glyph.uvRight - texels.x, glyph.uvTop + texels.y);
            put(right, bottom, glyph.uvRight - texels.x, glyph.uvBottom - texels.y);
        }
    };
    if (outlined) { // bolder letters behind the others
        const float bolderBy = std::min(m_outline / m_size / font.GetSoftEdge(), Vertex::BoldestLetter);
        const Color color = m_outlineColor.WithAlpha(m_outlineColor.a * meshColor.a);
        draw(bolderBy, [&](const TextLayout::Letter&) { return color; });
    }
    draw(/*bolderBy=*/0, [&](const TextLayout::Letter& letter) {
        return letter.hasOwnColor ? letter.color.WithAlpha(letter.color.a * meshColor.a) : meshColor;
    });
}
