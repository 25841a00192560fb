#include "platform/drawing/TextLayout.h"

#include "platform/drawing/Font.h"

#include <algorithm>
#include <charconv>
#include <optional>

namespace {

constexpr float DigitCell = 0.57f;     // the width of every digit with `evenDigits`, as a part of the font size
constexpr float CapitalHeight = 0.73f; // as a part of the font size
constexpr uint32_t NotUtf8 = 0xFFFD;   // the character that stands for bytes that can't be read

// Reads the character at the offset `at`, and moves `at` behind it.
uint32_t ReadCharacter(std::string_view text, size_t& at)
{
    const auto first = static_cast<unsigned char>(text[at++]);
    if (first < 0x80) return first;
    const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    if (more == 0 || at + static_cast<size_t>(more) > text.size()) return NotUtf8;
    uint32_t code = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        const auto next = static_cast<unsigned char>(text[at]);
        if ((next & 0xC0) != 0x80) return NotUtf8;
        code = code << 6 | (next & 0x3F);
        ++at;
    }
    return code;
}

// Returns the character that is drawn instead of the given one: mostly the same, a similar one where the font lacks it,
// and 0 for characters that can't be seen, such as joiners, marks of direction, variants and skin tones of emojis, and
// the "\r" of some line ends.
uint32_t DrawnCharacter(uint32_t code)
{
    constexpr uint32_t FixedSpace = 0xA0;                                        // a line can't end there
    if ((code >= 0x2000 && code <= 0x200A) || code == 0x202F) return FixedSpace; // narrow spaces, as in "1 000 €"
    if (code == 0x2011) return '-'; // a hyphen that keeps its word together
    const bool isInvisible = code < ' ' || code == 0xAD || (code >= 0x200B && code <= 0x200F) ||
                             (code >= 0x202A && code <= 0x202E) || code == 0x2060 || code == 0xFE0E || code == 0xFE0F ||
                             code == 0xFEFF || (code >= 0x1F3FB && code <= 0x1F3FF);
    return isInvisible ? 0 : code;
}

constexpr size_t ColorCodeSize = 10; // "^C" and eight hex digits

// Returns the colour if the text begins with a colour code.
std::optional<Color> ReadColorCode(std::string_view text)
{
    if (text.size() < ColorCodeSize || !text.starts_with("^C")) return {};
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data() + 2, text.data() + ColorCodeSize, value, 16);
    if (error != std::errc() || end != text.data() + ColorCodeSize) return {};
    return Color::Hex(value >> 8).WithAlpha(static_cast<float>(value & 255) / 255);
}

// Fills a `TextLayout`. `BreakIntoLines` lets all lines begin at the origin; then `AlignLines` moves them to their
// place.
class Typesetter {
public:
    Typesetter(TextLayout& layout, const TextStyle& style)
        : m_layout(layout), m_style(style), m_font(Font::Get()), m_width(style.size * style.scale.x)
    {
    }

    void BreakIntoLines(std::string_view text)
    {
        for (size_t at = 0; at < text.size();) {
            if (const auto color = ReadColorCode(text.substr(at))) {
                m_color = color;
                at += ColorCodeSize;
                continue;
            }
            const size_t start = at;
            const uint32_t code = ReadCharacter(text, at);
            const uint32_t drawn = DrawnCharacter(code);
            if (code == '\n') {
                EndLine(m_layout.letters.size());
                m_layout.lines += '\n';
            } else if (code == ' ') {
                AddSpace();
            } else if (drawn != 0) {
                AddLetter(drawn, text.substr(start, at - start));
            }
        }
        EndLine(m_layout.letters.size());
    }

    // Aligns the lines with each other, and the whole text so that its anchor is at the origin.
    void AlignLines()
    {
        const float widest = std::ranges::max(m_lineWidths);
        const float lineHeight = m_style.lineHeight * m_style.size * m_style.scale.y;
        m_layout.lineCount = static_cast<int>(m_lineWidths.size());
        m_layout.lastLineWidth = m_lineWidths.back();
        m_layout.bounds = AnchoredRect({widest, lineHeight * static_cast<float>(m_layout.lineCount)}, m_style.anchor);

        const float side = AnchorDirection(m_style.anchor).x; // -1: left, 0: middle, 1: right
        // Capitals are in the middle of their line's height.
        const float firstBaseline =
            m_layout.bounds.top - (lineHeight + CapitalHeight * m_style.size * m_style.scale.y) / 2;
        size_t letter = 0;
        for (size_t line = 0; line < m_lineWidths.size(); ++line) {
            const float left = m_layout.bounds.left + (widest - m_lineWidths[line]) * (side + 1) / 2;
            for (; letter < m_lineEnds[line]; ++letter)
                m_layout.letters[letter].position +=
                    Vector2(left, firstBaseline - lineHeight * static_cast<float>(line));
        }
    }

private:
    void AddLetter(uint32_t code, std::string_view bytes)
    {
        const uint32_t glyph = m_font.Find(m_style.weight, code);
        const Font::Glyph& metrics = m_font.GetGlyph(glyph);
        float advance = metrics.advance * m_width;
        float shift = 0;
        if (m_style.evenDigits && code >= '0' && code <= '9') {
            shift = (DigitCell * m_width - advance) / 2;
            advance = DigitCell * m_width;
        } else if (m_previous) {
            m_pen += m_font.GetKerning(*m_previous, glyph) * m_width;
        }
        m_previous = glyph;

        m_layout.letters.push_back({glyph, {m_pen + shift, 0}, m_color.value_or(Color()), m_color.has_value()});
        m_layout.lines += bytes;
        m_pen += advance;
        m_lineWidth = m_pen;
        m_pen += m_style.letterSpacing * m_style.scale.x;
        if (m_style.wrapWidth > 0 && m_lineWidth > m_style.wrapWidth) Wrap();
    }

    void AddSpace()
    {
        m_spaceAt = m_layout.lines.size();
        m_widthBeforeSpace = m_lineWidth;
        m_layout.lines += ' ';
        m_pen += m_font.GetGlyph(m_font.Find(m_style.weight, ' ')).advance * m_width +
                 m_style.letterSpacing * m_style.scale.x;
        m_previous.reset();
        m_wordStart = m_layout.letters.size();
        m_wordPen = m_pen;
    }

    // Moves the last word to a new line. If it is the only word on its line, moves only its last letter.
    void Wrap()
    {
        auto& letters = m_layout.letters;
        size_t first = m_wordStart; // the first letter to move
        float cut = m_wordPen;      // where that letter begins on the old line
        if (m_spaceAt != std::string::npos) {
            m_layout.lines[m_spaceAt] = '\n';
            m_lineWidth = m_widthBeforeSpace;
        } else {
            first = letters.size() - 1;
            if (first == LineStart()) return;
            m_layout.cutsWord = true;
            size_t lastByte = m_layout.lines.size() - 1; // becomes the first byte of the last character
            while ((static_cast<unsigned char>(m_layout.lines[lastByte]) & 0xC0) == 0x80)
                --lastByte;
            m_layout.lines.insert(lastByte, 1, '\n');
            cut = letters[first].position.x;
            m_lineWidth = cut - m_style.letterSpacing * m_style.scale.x;
        }
        const float pen = m_pen - cut;
        EndLine(first);
        for (size_t i = first; i < letters.size(); ++i)
            letters[i].position.x -= cut;
        m_pen = pen;
        m_lineWidth = pen - m_style.letterSpacing * m_style.scale.x;
        m_previous = letters.back().glyph;
        // The word alone may still be too long, by the letter that was just added.
        if (m_lineWidth > m_style.wrapWidth) Wrap();
    }

    size_t LineStart() const { return m_lineEnds.empty() ? 0 : m_lineEnds.back(); }

    void EndLine(size_t lettersEnd)
    {
        m_lineWidths.push_back(std::max(0.0f, m_lineWidth));
        m_lineEnds.push_back(lettersEnd);
        m_pen = m_lineWidth = m_wordPen = 0;
        m_wordStart = lettersEnd;
        m_spaceAt = std::string::npos;
        m_previous.reset();
    }

    TextLayout& m_layout;
    const TextStyle& m_style;
    const Font& m_font;
    float m_width; // the font size times the horizontal scale

    std::vector<float> m_lineWidths;
    std::vector<size_t> m_lineEnds;       // for each line, the index of the letter behind its last one
    std::optional<Color> m_color;         // from the last colour code
    float m_pen = 0;                      // where the next letter begins
    float m_lineWidth = 0;                // to the end of the last letter
    std::optional<uint32_t> m_previous;   // the glyph before, for kerning
    size_t m_spaceAt = std::string::npos; // the offset of the line's last space in `TextLayout::lines`
    float m_widthBeforeSpace = 0;         // the line's width if it ends at that space
    size_t m_wordStart = 0;               // the index of the last word's first letter
    float m_wordPen = 0;                  // where that letter begins
};

} // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style)
{
    Typesetter typesetter(*this, style);
    typesetter.BreakIntoLines(text);
    typesetter.AlignLines();
}
