// Writes the file that `Font` reads: all letters of the font's three weights and some emojis, with their metrics and
// kerning. Each is stored as a signed distance field: every texel holds the distance to the letter's outline.

#include "platform/drawing/ArtPages.h"
#include "platform/drawing/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#define STB_RECT_PACK_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace {

constexpr int SoftEdge = 8; // the distances are stored up to that many texels on either side of an outline
constexpr int PictureWidth = 1024;
constexpr int PictureStep = 1 << ArtPages::SmallestMipmap; // the picture's height is a multiple of it
constexpr const char* Weights[Font::WeightCount] = {"SemiBold", "Bold", "ExtraBold"};
constexpr uint32_t HollowBox = 0x25A1; // Unicode, like all codes here

// The emojis that players use often. All that exist would need far more space than the letters.
constexpr std::u32string_view Emojis =
    U"😀😁😂😃😄😅😆😇😈😉😊😋😌😍😎😏😐😑😒😓😔😕😖😗😘😙😚😛😜😝😞😟"
    U"😠😡😢😣😤😥😦😧😨😩😪😫😬😭😮😯😰😱😲😳😴😵😶😷😸😹😺😻😼😽😾😿🙀🙁🙂🙃🙄🙅🙆🙇🙈🙉🙊🙋🙌🙍🙎🙏"
    U"🤐🤑🤒🤓🤔🤕🤖🤗🤚🤛🤜🤝🤞🤟🤠🤡🤢🤣🤤🤥🤦🤧🤨🤩🤪🤫🤬🤭🤮🤯"
    U"☺☹👆👇👈👉👊👋👌👍👎👏👐✊✋✌✍☝👀💪👑👻💀💩👽👾🐱🐶🦊🦄"
    U"❤♥💓💔💕💖💗💘💙💚💛💜💝💞💟🖤🧡💋🌹🍀🌞🌟🌈⭐✨☀⚡🔥💥💦💣💤💯🚀"
    U"🎉🎊🎈🎁🎂🏆🏅🥇🎯🎲⚽📚🧠💡⏰⏳☕🍺🍻🍷🍾🍕🍫✅✔❌❓❗‼";

struct Letter {
    Font::Glyph glyph;
    int width = 0, height = 0;
    std::vector<unsigned char> distances; // by row, from the top: 128 on the outline, more inside
};

void Check(FT_Error error, const std::string& what)
{
    if (error) throw std::runtime_error(what + ": FreeType error " + std::to_string(error));
}

// Draws the letter with that index in the font.
Letter Draw(FT_Face face, uint32_t code, FT_UInt index)
{
    constexpr float Size = Font::LetterSize;
    Check(FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING), "can't load a letter");
    Letter letter;
    letter.glyph.code = code;
    constexpr int FixedPoint = 65536; // FreeType's unit for this value
    letter.glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / FixedPoint / Size;
    if (face->glyph->outline.n_points == 0) return letter;

    Check(FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF), "can't draw a letter");
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    letter.width = static_cast<int>(bitmap.width);
    letter.height = static_cast<int>(bitmap.rows);
    for (int y = 0; y < letter.height; ++y)
        letter.distances.insert(letter.distances.end(), bitmap.buffer + y * bitmap.pitch,
                                bitmap.buffer + y * bitmap.pitch + letter.width);
    letter.glyph.left = static_cast<float>(face->glyph->bitmap_left) / Size;
    letter.glyph.top = static_cast<float>(face->glyph->bitmap_top) / Size;
    letter.glyph.right = letter.glyph.left + static_cast<float>(letter.width) / Size;
    letter.glyph.bottom = letter.glyph.top - static_cast<float>(letter.height) / Size;
    return letter;
}

// Draws the empty frame, as high as a capital, that is shown for characters that the font lacks.
Letter DrawHollowBox()
{
    constexpr float Size = Font::LetterSize;
    constexpr int Width = 20, Height = 35, Line = 4, Gap = 4; // texels; the gap is on either side
    Letter letter;
    letter.width = Width + 2 * SoftEdge;
    letter.height = Height + 2 * SoftEdge;
    letter.glyph = {.code = HollowBox,
                    .advance = (Width + 2 * Gap) / Size,
                    .left = (Gap - SoftEdge) / Size,
                    .bottom = -SoftEdge / Size,
                    .right = (Gap + Width + SoftEdge) / Size,
                    .top = (Height + SoftEdge) / Size};
    for (int y = 0; y < letter.height; ++y) {
        for (int x = 0; x < letter.width; ++x) {
            const int fromEdge = std::min({x - SoftEdge, y - SoftEdge, letter.width - SoftEdge - 1 - x,
                                           letter.height - SoftEdge - 1 - y}); // from the frame's outer edge inwards
            // Negative outside the line and in the hollow middle.
            const int inside = std::min(fromEdge, Line - fromEdge);
            letter.distances.push_back(static_cast<unsigned char>(std::clamp(128 + inside * 128 / SoftEdge, 0, 255)));
        }
    }
    return letter;
}

FT_Face Open(FT_Library library, const std::filesystem::path& file)
{
    FT_Face face = nullptr;
    Check(FT_New_Face(library, file.c_str(), 0, &face), "can't open " + file.string());
    Check(FT_Set_Pixel_Sizes(face, 0, Font::LetterSize), "can't scale " + file.string());
    return face;
}

// Adds the letters of one weight, and the kerning between them.
void DrawWeight(FT_Library library, const std::filesystem::path& file, std::vector<Letter>& letters,
                std::vector<Font::Kerning>& kerning)
{
    FT_Face face = Open(library, file);
    const size_t start = letters.size();
    std::vector<FT_UInt> indices;
    FT_UInt index = 0;
    for (FT_ULong code = FT_Get_First_Char(face, &index); index != 0; code = FT_Get_Next_Char(face, code, &index)) {
        if (code == HollowBox) continue;
        letters.push_back(Draw(face, static_cast<uint32_t>(code), index));
        indices.push_back(index);
    }
    for (size_t left = 0; left < indices.size(); ++left) {
        for (size_t right = 0; right < indices.size(); ++right) {
            FT_Vector distance = {};
            FT_Get_Kerning(face, indices[left], indices[right], FT_KERNING_UNSCALED, &distance);
            if (distance.x != 0)
                kerning.push_back({static_cast<uint32_t>((start + left) << 16 | (start + right)),
                                   static_cast<float>(distance.x) / face->units_per_EM});
        }
    }
    // The letters are sorted by code, so the hollow box is inserted. The indices of all letters behind it grow by one.
    const auto next = std::ranges::find_if(letters.begin() + start, letters.end(),
                                           [](const Letter& letter) { return letter.glyph.code > HollowBox; });
    const auto boxIndex = static_cast<uint32_t>(next - letters.begin());
    letters.insert(next, DrawHollowBox());
    for (Font::Kerning& entry : kerning) {
        if (entry.pair >> 16 < start) continue; // belongs to an earlier weight
        if (entry.pair >> 16 >= boxIndex) entry.pair += 1 << 16;
        if ((entry.pair & 0xFFFF) >= boxIndex) entry.pair += 1;
    }
    FT_Done_Face(face);
}

// Draws an emoji, centred on the height of a capital. All get the same size, though their sizes in the font differ.
Letter DrawEmoji(FT_Face face, uint32_t code)
{
    constexpr int LongerSide = 44, Gap = 2;                   // texels
    constexpr float Middle = 0.365f, Size = Font::LetterSize; // half the height of a capital; the font size
    const FT_UInt index = FT_Get_Char_Index(face, code);
    Check(FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE), "can't load an emoji");
    const FT_Pos longer = std::max(face->glyph->metrics.width, face->glyph->metrics.height);
    Check(FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(LongerSide * face->units_per_EM / longer)),
          "can't scale an emoji");

    Letter letter = Draw(face, code, index);
    const float halfWidth = static_cast<float>(letter.width) / 2 / Size;
    const float halfHeight = static_cast<float>(letter.height) / 2 / Size;
    letter.glyph.advance = 2 * (halfWidth + (Gap - SoftEdge) / Size);
    letter.glyph.left = letter.glyph.advance / 2 - halfWidth;
    letter.glyph.right = letter.glyph.advance / 2 + halfWidth;
    letter.glyph.bottom = Middle - halfHeight;
    letter.glyph.top = Middle + halfHeight;
    return letter;
}

void DrawEmojis(FT_Library library, const std::filesystem::path& file, std::vector<Letter>& letters)
{
    FT_Face face = Open(library, file);
    std::u32string codes(Emojis);
    std::ranges::sort(codes);
    for (const char32_t code : codes)
        letters.push_back(DrawEmoji(face, code));
    FT_Done_Face(face);
}

// Gives each letter its position in a picture of that height. The picture has several layers, one in each byte of its
// texels. Returns false if the letters don't all fit.
bool Arrange(std::vector<Letter>& letters, int height)
{
    std::vector<stbrp_rect> unplaced; // one texel larger than the letters, so that these don't touch
    for (size_t i = 0; i < letters.size(); ++i)
        if (letters[i].width > 0)
            unplaced.push_back({static_cast<int>(i), letters[i].width + 1, letters[i].height + 1, 0, 0, 0});
    for (int layer = 0; layer < Font::Layers; ++layer) {
        stbrp_context context;
        std::vector<stbrp_node> nodes(PictureWidth);
        stbrp_init_target(&context, PictureWidth, height, nodes.data(), PictureWidth);
        stbrp_pack_rects(&context, unplaced.data(), static_cast<int>(unplaced.size()));
        std::erase_if(unplaced, [&](const stbrp_rect& area) {
            if (!area.was_packed) return false;
            Letter& letter = letters[area.id];
            letter.glyph.layer = static_cast<float>(layer);
            letter.glyph.uvLeft = static_cast<float>(area.x);
            letter.glyph.uvTop = static_cast<float>(area.y);
            letter.glyph.uvRight = static_cast<float>(area.x + letter.width);
            letter.glyph.uvBottom = static_cast<float>(area.y + letter.height);
            return true;
        });
    }
    return unplaced.empty();
}

// Copies all letters to their positions.
std::vector<unsigned char> DrawPicture(const std::vector<Letter>& letters, int height)
{
    std::vector<unsigned char> picture(static_cast<size_t>(PictureWidth) * height * Font::Layers);
    for (const Letter& letter : letters) {
        for (int y = 0; y < letter.height; ++y) {
            for (int x = 0; x < letter.width; ++x) {
                const int texel = (static_cast<int>(letter.glyph.uvTop) + y) * PictureWidth +
                                  static_cast<int>(letter.glyph.uvLeft) + x;
                picture[texel * Font::Layers + static_cast<int>(letter.glyph.layer)] =
                    letter.distances[y * letter.width + x];
            }
        }
    }
    return picture;
}

template <class T>
void Write(std::ofstream& file, const T* data, size_t count)
{
    file.write(reinterpret_cast<const char*>(data), static_cast<std::streamsize>(count * sizeof(T)));
}

void Pack(const std::filesystem::path& fonts, const std::filesystem::path& emojis, const std::filesystem::path& output)
{
    FT_Library library = nullptr;
    Check(FT_Init_FreeType(&library), "can't start FreeType");
    FT_Int spread = SoftEdge;
    Check(FT_Property_Set(library, "sdf", "spread", &spread), "can't set the width of the soft edge");

    Font::Header header;
    std::vector<Letter> letters;
    std::vector<Font::Kerning> kerning;
    for (int weight = 0; weight < Font::WeightCount; ++weight) {
        DrawWeight(library, fonts / (std::string("Dosis-") + Weights[weight] + ".otf"), letters, kerning);
        header.weightStart[weight + 1] = static_cast<uint32_t>(letters.size());
    }
    DrawEmojis(library, emojis, letters);
    header.weightStart[Font::Emojis + 1] = static_cast<uint32_t>(letters.size());
    FT_Done_FreeType(library);

    int height = PictureStep;
    while (!Arrange(letters, height))
        height += PictureStep;
    if (height > ArtPages::Size) throw std::runtime_error("there are too many letters for one picture");
    const std::vector<unsigned char> picture = DrawPicture(letters, height);
    header.pictureWidth = PictureWidth;
    header.pictureHeight = static_cast<uint32_t>(height);
    header.softEdge = static_cast<float>(SoftEdge) / Font::LetterSize;
    header.kerningCount = static_cast<uint32_t>(kerning.size());

    std::filesystem::create_directories(output.parent_path());
    std::ofstream file(output, std::ios::binary);
    Write(file, &header, 1);
    for (const Letter& letter : letters)
        Write(file, &letter.glyph, 1);
    Write(file, kerning.data(), kerning.size());
    Write(file, picture.data(), picture.size());
    if (!file) throw std::runtime_error("can't write " + output.string());
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 4) {
        std::cerr << "usage: pack_type FONT-FOLDER EMOJI-FONT OUTPUT-FILE\n";
        return 2;
    }
    try {
        Pack(argv[1], argv[2], argv[3]);
    } catch (const std::exception& error) {
        std::cerr << "pack_type: " << error.what() << '\n';
        return 1;
    }
}
