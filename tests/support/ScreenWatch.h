#pragma once

#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/drawing/ScreenPicture.h"

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <string>

// A picture of the screen that is kept as the window's is, beside one that is painted wholly.
class ScreenWatch {
public:
    ScreenWatch() { Screen::DrawOffscreen(); }

    // Paints what has changed; returns how much that was.
    float Update()
    {
        const Vector2 size = Screen::GetSize();
        if (!m_picture || Vector2(m_picture->GetTexture().GetWidth(), m_picture->GetTexture().GetHeight()) != size)
            m_picture = std::make_unique<ScreenPicture>(static_cast<int>(size.x), static_cast<int>(size.y));
        return Screen::GetGpu()->Update(*m_picture);
    }

    // Empty if what the window shows is what there is to see, but for a step of colour.
    std::string FindStaleSpot()
    {
        const auto fresh = Screen::Capture();
        Texture& shown = m_picture->GetTexture();
        Screen::GetGpu()->Read(shown);
        int count = 0, worst = 0;
        size_t place = 0;
        for (size_t i = 0; i < shown.Pixels().size(); ++i) {
            const Pixel a = shown.Pixels()[i], b = fresh->Pixels()[i];
            const int gap = std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
            if (gap <= 1) continue;
            ++count;
            if (gap > worst) {
                worst = gap;
                place = i;
            }
        }
        if (count == 0) return "";
        const auto width = static_cast<size_t>(shown.GetWidth());
        return std::to_string(count) + " pixels are stale, by up to " + std::to_string(worst) + " at " +
               std::to_string(place % width) + ", " + std::to_string(place / width);
    }

private:
    std::unique_ptr<ScreenPicture> m_picture;
};
