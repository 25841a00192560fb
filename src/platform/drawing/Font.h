#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

enum class FontWeight;

// The letters of the game, all weights in one picture of distances to their outlines, which stays sharp at every size.
// It has four layers of letters, one in each part of its texels.
// `tools/type` writes the file, this reads it where it lies. Lengths are in parts of the font size, y up.
class Font {
public:
    static constexpr uint32_t Mark = 0x32544E46;
    static constexpr int WeightCount = 3;
    static constexpr int Emojis = WeightCount; // comes after the weights, which share the emojis
    static constexpr int Layers = 4;
    static constexpr int LetterSize = 48; // the font size in the picture, in texels

    struct Glyph {
        uint32_t code = 0; // Unicode
        float advance = 0;
        float left = 0, bottom = 0, right = 0, top = 0;         // from the pen; includes the soft edge
        float uvLeft = 0, uvBottom = 0, uvRight = 0, uvTop = 0; // in the picture, in texels
        float layer = 0;
    };
    struct Kerning {
        uint32_t pair = 0; // the left glyph's index times 65536 plus the right one's
        float distance = 0;
    };
    struct Header {
        uint32_t mark = Mark;
        uint32_t pictureWidth = 0, pictureHeight = 0;
        float softEdge = 0;                    // how far around an outline distances are known
        uint32_t weightStart[Emojis + 2] = {}; // in the glyphs, which are sorted by code within a weight
        uint32_t kerningCount = 0;             // sorted by pair
    };

    static const Font& Get();

    // A hollow box stands for letters that the font lacks.
    uint32_t Find(FontWeight weight, uint32_t code) const;
    const Glyph& GetGlyph(uint32_t index) const { return m_glyphs[index]; }
    float GetKerning(uint32_t left, uint32_t right) const;
    float GetSoftEdge() const { return m_header.softEdge; }

    uint32_t PictureWidth() const { return m_header.pictureWidth; }
    uint32_t PictureHeight() const { return m_header.pictureHeight; }
    // Four bytes a texel, the top row first. It is in memory only while the returned pointer is kept.
    std::shared_ptr<const std::byte> Picture() const;

private:
    explicit Font(std::span<const std::byte> file);
    std::optional<uint32_t> FindIn(int weight, uint32_t code) const;

    Header m_header;
    std::span<const Glyph> m_glyphs;
    std::span<const Kerning> m_kerning;
    size_t m_pictureStart = 0; // in the file
};
