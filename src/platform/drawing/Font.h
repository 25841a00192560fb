#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

enum class FontWeight;

// The game's font: the measures of its letters, and one picture with the letters of all weights. A texel of the picture
// holds distances to the outlines of letters, so that texts are sharp at every size. Four letters can share a place in
// the picture, each in a byte of its own: its layer.
//
// `tools/type` writes the font's file, which is used as it is. Lengths are fractions of the font size, with y up.
class Font {
public:
    static constexpr uint32_t Mark = 0x32544E46; // the file's first four bytes: "FNT2"
    static constexpr int WeightCount = 3;
    static constexpr int Emojis = WeightCount; // the emojis, which all weights share, are stored like one more weight
    static constexpr int Layers = 4;
    static constexpr int LetterSize = 48; // the font size in the picture, in texels

    struct Glyph {
        uint32_t code = 0; // Unicode
        float advance = 0;
        float left = 0, bottom = 0, right = 0, top = 0;         // from the pen, with the soft edge
        float uvLeft = 0, uvBottom = 0, uvRight = 0, uvTop = 0; // in the picture, in texels
        float layer = 0;                                        // which byte of the texels belongs to the glyph: 0 … 3
    };
    struct Kerning {
        uint32_t pair = 0;  // the left glyph's index times 65536, plus the right glyph's
        float distance = 0; // added between the two glyphs
    };
    struct Header {
        uint32_t mark = Mark;
        uint32_t pictureWidth = 0, pictureHeight = 0;
        float softEdge = 0; // the width of the strip on each side of an outline in which the picture holds distances
        // The index of each weight's first glyph, of the first emoji, and the number of all glyphs. A weight's glyphs
        // are sorted by code.
        uint32_t weightStart[Emojis + 2] = {};
        uint32_t kerningCount = 0; // of the `Kerning` entries, which are sorted by pair
    };

    static const Font& Get();

    // Returns the index of a character's glyph: that of a hollow box if the font lacks the character.
    uint32_t Find(FontWeight weight, uint32_t code) const;
    const Glyph& GetGlyph(uint32_t index) const { return m_glyphs[index]; }
    float GetKerning(uint32_t leftGlyph, uint32_t rightGlyph) const; // by their indices
    float GetSoftEdge() const { return m_header.softEdge; }

    uint32_t PictureWidth() const { return m_header.pictureWidth; }
    uint32_t PictureHeight() const { return m_header.pictureHeight; }
    // Four bytes a texel, the top row first. The picture is in memory only while the returned pointer is kept.
    std::shared_ptr<const std::byte> Picture() const;

private:
    explicit Font(std::span<const std::byte> file);
    std::optional<uint32_t> FindIn(int weight, uint32_t code) const; // `weight`: of `FontWeight`, or `Emojis`

    Header m_header;
    std::span<const Glyph> m_glyphs;
    std::span<const Kerning> m_kerning;
    size_t m_pictureStart = 0; // the picture's offset in the file
};
