#pragma once

#include "platform/drawing/Screen.h"
#include "platform/drawing/Texture.h"

#include <memory>
#include <string>
#include <vector>

// Moments of a flow side by side, a third as wide as the screen each.
class PictureStrip {
public:
    void Add() { m_moments.push_back(Screen::Capture()); }
    // Into build/screens/NAME.png.
    void Save(const std::string& name) const
    {
        const int width = m_moments[0]->GetWidth() / Smaller, height = m_moments[0]->GetHeight() / Smaller;
        Texture strip((width + Gap) * static_cast<int>(m_moments.size()) - Gap, height, {0, 0, 0, 255});
        for (int i = 0; i < std::ssize(m_moments); ++i)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    strip.SetPixel(i * (width + Gap) + x, y, Average(*m_moments[i], x * Smaller, y * Smaller));
        strip.WritePng("build/screens/" + name + ".png");
    }

private:
    static constexpr int Smaller = 3, Gap = 6;

    static Pixel Average(const Texture& picture, int left, int bottom)
    {
        int red = 0, green = 0, blue = 0;
        for (int y = 0; y < Smaller; ++y)
            for (int x = 0; x < Smaller; ++x) {
                const Pixel pixel = picture.GetPixel(left + x, bottom + y);
                red += pixel.r;
                green += pixel.g;
                blue += pixel.b;
            }
        const auto part = [](int sum) { return static_cast<uint8_t>(sum / (Smaller * Smaller)); };
        return {part(red), part(green), part(blue), 255};
    }

    std::vector<std::shared_ptr<Texture>> m_moments;
};
