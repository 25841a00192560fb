/*
 * Reads the font's tables in place from its file and searches them by bisection. `Get` loads the
 * file on first use and builds the one font over its bytes. `Find` turns a character into a glyph
 * index, and `GetKerning` takes two such indices.
 */
#include "platform/drawing/Font.h"

#include "platform/drawing/TextLayout.h"
#include "platform/files/Resources.h"
#include "platform/log/Debug.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr std::string_view FileName = "type/dosis.font";
constexpr uint32_t HollowBox = 0x25A1;
constexpr Font::Glyph NoGlyph;

} // namespace

const Font& Font::Get()
{
    // Kept for good, because the font's spans point into these bytes instead of copying them.
    static const std::shared_ptr<const Resource> file = Resources::Load(FileName);
    static const Font font(file ? file->Bytes() : std::span<const std::byte>());
    return font;
}

Font::Font(std::span<const std::byte> file)
{
    if (file.size() >= sizeof(Header)) std::memcpy(&m_header, file.data(), sizeof(Header));
    if (file.size() < sizeof(Header) || m_header.mark != Mark) {
        Debug::LogError("The font " + std::string(FileName) + " is missing or damaged: no text can be shown");
        m_header = {};
        // Keeps index 0 valid: with the cleared header every search range is empty, so `Find`
        // returns 0.
        m_glyphs = {&NoGlyph, 1};
        return;
    }
    const std::byte* next = file.data() + sizeof(Header);
    const uint32_t glyphCount = m_header.weightStart[Emojis + 1];
    m_glyphs = {reinterpret_cast<const Glyph*>(next), glyphCount};
    next += m_glyphs.size_bytes();
    m_kerning = {reinterpret_cast<const Kerning*>(next), m_header.kerningCount};
    next += m_kerning.size_bytes();
    m_pictureStart = static_cast<size_t>(next - file.data());
}

std::shared_ptr<const std::byte> Font::Picture() const
{
    const auto file = Resources::Load(FileName);
    // Points at the picture but shares ownership of the whole resource, which therefore lives as
    // long as the caller's pointer.
    return {file, file ? file->Bytes().data() + m_pictureStart : nullptr};
}

uint32_t Font::Find(FontWeight weight, uint32_t code) const
{
    const int weightIndex = static_cast<int>(weight);
    // The weight's own glyph wins over an emoji with the same code.
    if (const auto letter = FindIn(weightIndex, code)) return *letter;
    if (const auto emoji = FindIn(Emojis, code)) return *emoji;
    return FindIn(weightIndex, HollowBox).value_or(0);
}

std::optional<uint32_t> Font::FindIn(int weight, uint32_t code) const
{
    const auto first = m_glyphs.begin() + m_header.weightStart[weight];
    const auto last = m_glyphs.begin() + m_header.weightStart[weight + 1];
    const auto found = std::ranges::lower_bound(first, last, code, {}, &Glyph::code);
    if (found == last || found->code != code) return {};
    // Counted from the start of all glyphs, not of the weight, as `GetGlyph` expects.
    return static_cast<uint32_t>(found - m_glyphs.begin());
}

float Font::GetKerning(uint32_t leftGlyph, uint32_t rightGlyph) const
{
    // Glyphs 2 and 5 give 2 * 65536 + 5 = 131077. The right index must stay below 65536, or it
    // would run into the left one's bits.
    const uint32_t pair = leftGlyph << 16 | rightGlyph;
    const auto found = std::ranges::lower_bound(m_kerning, pair, {}, &Kerning::pair);
    return found != m_kerning.end() && found->pair == pair ? found->distance : 0;
}
