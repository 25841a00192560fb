#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

class Texture;

// Draws pictures for players without one: the first letter of their name, always in the same colour for the same name.
// No screen uses these pictures today.
class GenerateDefaultProfileImage : public Singleton<GenerateDefaultProfileImage> {
public:
    struct ColorCombination {
        Color m_backgroundColor; // not used: the background is transparent
        std::vector<Color> m_foregroundColors;
        FIELDS(ColorCombination, m_backgroundColor, m_foregroundColors)
    };

    std::shared_ptr<Texture> Generate(std::string_view profileName) const;
    std::vector<std::byte> GenerateBytes(std::string_view profileName) const; // a PNG

    // Returns a number that stands for the name and decides on its colour.
    static int32_t GenerateIndex(std::string_view profileName);
    // Returns how far two colours are apart in red, green and blue.
    static float CompareColors(const Color& a, const Color& b);

private:
    const Color& PickColor(std::string_view profileName) const;

    std::vector<ColorCombination> m_colorCombinations;
    int m_pixelSizeToGenerate = 256;
    float m_textSizeProportion = 0.9f; // size of the letter relative to the picture
    PUBLISH(GenerateDefaultProfileImage, Singleton<GenerateDefaultProfileImage>, m_colorCombinations,
            m_pixelSizeToGenerate, m_textSizeProportion)
};
