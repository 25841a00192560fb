/*
 * Collects captures of the screen and, on saving, shrinks them by averaging blocks of pixels and
 * places them from left to right in the order they were added.
 */
#pragma once

#include "platform/drawing/Screen.h"
#include "platform/drawing/Texture.h"

#include <memory>
#include <string>
#include <vector>

// Screenshots side by side in one picture, each at a third of its size.
class PictureStrip {
public:
    // Adds what the screen shows now.
    void Add() { m_screenshots.push_back(Screen::Capture()); }
    // Writes build/screens/NAME.png.
    void Save(const std::string& name) const
    {
        // The first screenshot sets the size for all, so at least one must have been added, and a
        // smaller one later would be read beyond its edges.
        const int width = m_screenshots[0]->GetWidth() / Reduction, height = m_screenshots[0]->GetHeight() / Reduction;
        // No gap follows the last picture: three of width 100 take 3 * 106 - 6 = 312 pixels.
        Texture strip((width + Gap) * static_cast<int>(m_screenshots.size()) - Gap, height, {0, 0, 0, 255});
        for (int i = 0; i < std::ssize(m_screenshots); ++i)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    strip.SetPixel(i * (width + Gap) + x, y, Average(*m_screenshots[i], x * Reduction, y * Reduction));
        strip.WritePng("build/screens/" + name + ".png");
    }

private:
    static constexpr int Reduction = 3, Gap = 6;

    static Pixel Average(const Texture& picture, int left, int bottom)
    {
        // Sums need an int, as nine values of 255 make 2295, too much for a uint8_t.
        int red = 0, green = 0, blue = 0;
        for (int y = 0; y < Reduction; ++y)
            for (int x = 0; x < Reduction; ++x) {
                const Pixel pixel = picture.GetPixel(left + x, bottom + y);
                red += pixel.r;
                green += pixel.g;
                blue += pixel.b;
            }
        const auto part = [](int sum) { return static_cast<uint8_t>(sum / (Reduction * Reduction)); };
        return {part(red), part(green), part(blue), 255};
    }

    std::vector<std::shared_ptr<Texture>> m_screenshots;
};
