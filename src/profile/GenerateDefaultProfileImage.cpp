#include "profile/GenerateDefaultProfileImage.h"

#include "platform/drawing/Font.h"
#include "platform/drawing/TextLayout.h"
#include "platform/drawing/Texture.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <limits>

REGISTER_COMPONENT(GenerateDefaultProfileImage)

namespace {

constexpr float LineHeight = 1.2f;      // relative to the font size
constexpr float CapitalMiddle = 0.365f; // height above the baseline, relative to the font size

// Returns how much of a pixel the letter covers, from 0 to 1. `texel` is the pixel's position on a `layer` of the
// font's picture, `letters`. That holds distances to the letters' outlines: 0.5 lies on an outline, and one texel
// further the value differs by 1/16.
float CoverageAt(const Font& font, const std::byte* letters, float layer, Vector2 texel, float texelsPerPixel)
{
    const Vector2 position = texel - 0.5f;
    const auto at = [&](float x, float y) {
        const auto column = static_cast<uint32_t>(std::clamp(x, 0.0f, static_cast<float>(font.PictureWidth() - 1)));
        const auto row = static_cast<uint32_t>(std::clamp(y, 0.0f, static_cast<float>(font.PictureHeight() - 1)));
        const size_t index = (row * font.PictureWidth() + column) * Font::Layers + static_cast<size_t>(layer);
        return static_cast<float>(letters[index]) / 255;
    };
    const float x = std::floor(position.x), y = std::floor(position.y);
    const float distance = Lerp(Lerp(at(x, y), at(x + 1, y), position.x - x),
                                Lerp(at(x, y + 1), at(x + 1, y + 1), position.x - x), position.y - y);
    return std::clamp((distance - 0.5f) * 16 / texelsPerPixel + 0.5f, 0.0f, 1.0f);
}

icu::UnicodeString Unicode(std::string_view text)
{
    return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
}

// Knuth's subtractive random generator. It must stay as it is, so that each name keeps its colour.
class SubtractiveRandom {
public:
    explicit SubtractiveRandom(int32_t seed)
    {
        int32_t previous = 161803398 - (seed == std::numeric_limits<int32_t>::min() ? Most : std::abs(seed));
        int32_t next = 1;
        m_numbers[55] = previous;
        for (int i = 1; i < 55; ++i) {
            int32_t& number = m_numbers[static_cast<size_t>(21 * i % 55)];
            number = next;
            next = Wrap(previous - next);
            previous = number;
        }
        for (int round = 0; round < 4; ++round)
            for (size_t i = 1; i < 56; ++i)
                m_numbers[i] = Wrap(static_cast<int32_t>(static_cast<uint32_t>(m_numbers[i]) -
                                                         static_cast<uint32_t>(m_numbers[1 + (i + 30) % 55])));
    }

    // Returns a number from 0 to 2147483646.
    int32_t Next()
    {
        m_first = m_first % 55 + 1;
        m_second = m_second % 55 + 1;
        int32_t number = m_numbers[m_first] - m_numbers[m_second];
        if (number == Most) --number;
        return m_numbers[m_first] = Wrap(number);
    }

private:
    static constexpr int32_t Most = std::numeric_limits<int32_t>::max();
    static int32_t Wrap(int32_t number) { return number < 0 ? number + Most : number; }

    std::array<int32_t, 56> m_numbers{}; // the first element isn't used
    size_t m_first = 0;
    size_t m_second = 21;
};

} // namespace

int32_t GenerateDefaultProfileImage::GenerateIndex(std::string_view profileName)
{
    const icu::UnicodeString name = Unicode(profileName);
    uint32_t sum = 0;
    for (int32_t i = 0; i < name.length(); ++i)
        sum += static_cast<uint32_t>(name[i]) * static_cast<uint32_t>(i + 1);
    return static_cast<int32_t>(sum);
}

float GenerateDefaultProfileImage::CompareColors(const Color& a, const Color& b)
{
    return std::hypot(a.r - b.r, a.g - b.g, a.b - b.b);
}

const Color& GenerateDefaultProfileImage::PickColor(std::string_view profileName) const
{
    SubtractiveRandom random(GenerateIndex(profileName));
    const auto pick = [&](const auto& list) -> const auto& {
        return list.at(static_cast<size_t>(random.Next()) % list.size());
    };
    return pick(pick(m_colorCombinations).m_foregroundColors); // first a combination, then one of its colours
}

std::shared_ptr<Texture> GenerateDefaultProfileImage::Generate(std::string_view profileName) const
{
    const icu::UnicodeString name = Unicode(profileName);
    const Font& font = Font::Get();
    const uint32_t code = name.isEmpty() ? '?' : static_cast<uint32_t>(name.char32At(0));
    const auto letters = font.Picture();
    const Font::Glyph& letter = font.GetGlyph(font.Find(FontWeight::ExtraBold, code));

    // The letter's position, as fractions of the picture's size from its lower left corner. With a `scale` of 1, the
    // picture is as high as a line of text.
    const float width = letter.right / LineHeight;
    const float scale = std::min(m_textSizeProportion / width, m_textSizeProportion); // a wide letter is made smaller
    // Where the letter's box is measured from: a point on the baseline.
    const Vector2 pen(0.5f - std::min(width, 1.0f) * m_textSizeProportion * 0.5f, 0.5f - CapitalMiddle * scale);
    const Vector2 low = Vector2(letter.left, letter.bottom) / LineHeight * scale + pen;
    const Vector2 high = Vector2(letter.right, letter.top) / LineHeight * scale + pen;

    auto picture = std::make_shared<Texture>(m_pixelSizeToGenerate, m_pixelSizeToGenerate);
    const Color color = PickColor(profileName);
    const auto byte = [](float value) {
        return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
    };
    const auto size = static_cast<float>(m_pixelSizeToGenerate);
    const float texelsPerPixel = (letter.uvRight - letter.uvLeft) / ((high.x - low.x) * size);
    for (int y = 0; y < m_pixelSizeToGenerate; ++y)
        for (int x = 0; x < m_pixelSizeToGenerate; ++x) {
            const Vector2 position = (Vector2(static_cast<float>(x), static_cast<float>(y)) + 0.5f) / size;
            const Vector2 inLetter = (position - low) / (high - low); // 0 to 1 within the letter's box
            if (std::min(inLetter.x, inLetter.y) < 0 || std::max(inLetter.x, inLetter.y) > 1) continue;
            const float coverage = CoverageAt(
                font, letters.get(), letter.layer,
                {Lerp(letter.uvLeft, letter.uvRight, inLetter.x), Lerp(letter.uvBottom, letter.uvTop, inLetter.y)},
                texelsPerPixel);
            if (coverage > 0) picture->SetPixel(x, y, {byte(color.r), byte(color.g), byte(color.b), byte(coverage)});
        }
    picture->Apply();
    return picture;
}

std::vector<std::byte> GenerateDefaultProfileImage::GenerateBytes(std::string_view profileName) const
{
    return Generate(profileName)->EncodePng();
}
