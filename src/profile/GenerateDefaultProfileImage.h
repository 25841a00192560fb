#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Math.h"
#include "platform/objects/Singleton.h"

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

class Texture;

// Draws the first letter of a name, as a picture for those who have none. A name always gets the same colours.
// No screen shows them today.
class GenerateDefaultProfileImage : public Singleton<GenerateDefaultProfileImage> {
public:
    struct ColorCombination {
        Color m_backgroundColor; // not drawn: the ground is clear
        std::vector<Color> m_foregroundColors;
        FIELDS(ColorCombination, m_backgroundColor, m_foregroundColors)
    };

    std::shared_ptr<Texture> Generate(std::string_view profileName) const;
    std::vector<std::byte> GenerateBytes(std::string_view profileName) const; // a PNG

    static int32_t GenerateIndex(std::string_view profileName);
    // By red, green and blue.
    static float CompareColors(const Color& a, const Color& b);

private:
    const Color& PickColor(std::string_view profileName) const;

    std::vector<ColorCombination> m_colorCombinations;
    int m_pixelSizeToGenerate = 256;
    float m_textSizeProportion = 0.9f; // of the picture
    PUBLISH(GenerateDefaultProfileImage, Singleton<GenerateDefaultProfileImage>, m_colorCombinations,
            m_pixelSizeToGenerate, m_textSizeProportion)
};
