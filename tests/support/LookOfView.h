#pragma once

#include "platform/drawing/Screen.h"
#include "platform/drawing/Texture.h"
#include "platform/objects/World.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <vector>

// How dark and how bright the colours of each square of the screen get within a second. A comparison of two looks finds
// what is missing or elsewhere, but allows a flame to flicker and a tile to float.
class LookOfView {
public:
    explicit LookOfView(World& world)
    {
        for (int moment = 0; moment < Moments; ++moment) {
            for (int frame = 0; moment > 0 && frame < 4; ++frame)
                world.Step(0.1);
            Add(*Screen::Capture());
        }
    }

    // Returns "" if both look the same.
    std::string DifferenceTo(const LookOfView& other) const
    {
        int count = 0, worst = 0, worstSquare = 0;
        for (size_t i = 0; i < m_squares.size(); ++i)
            for (size_t color = 0; color < 3; ++color) {
                const auto [low, high] = m_squares[i][color];
                const auto [otherLow, otherHigh] = other.m_squares[i][color];
                const int gap = std::max(otherLow - high, low - otherHigh);
                if (gap <= MaxGap) continue;
                ++count;
                if (gap > worst) {
                    worst = gap;
                    worstSquare = static_cast<int>(i);
                }
            }
        if (count == 0) return "";
        return std::to_string(count) + " squares differ, by up to " + std::to_string(worst) + " at " +
               std::to_string(worstSquare % m_columns * Size) + ", " + std::to_string(worstSquare / m_columns * Size);
    }

private:
    static constexpr int Moments = 3;
    static constexpr int Size = 10, Step = 2; // pixels: of a square, and between two samples in it
    static constexpr int Samples = (Size / Step) * (Size / Step);
    static constexpr int MaxGap = 28; // between two ranges of a colour, which goes up to 255

    struct Range {
        int low = 255, high = 0;
    };

    void Add(const Texture& picture)
    {
        m_columns = picture.GetWidth() / Size;
        const int rows = picture.GetHeight() / Size;
        m_squares.resize(static_cast<size_t>(m_columns * rows));
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < m_columns; ++column) {
                std::array<int, 3> sum{};
                for (int y = 0; y < Size; y += Step)
                    for (int x = 0; x < Size; x += Step) {
                        const Pixel pixel = picture.GetPixel(column * Size + x, row * Size + y);
                        sum[0] += pixel.r;
                        sum[1] += pixel.g;
                        sum[2] += pixel.b;
                    }
                for (size_t color = 0; color < 3; ++color) {
                    Range& range = m_squares[static_cast<size_t>(row * m_columns + column)][color];
                    range.low = std::min(range.low, sum[color] / Samples);
                    range.high = std::max(range.high, sum[color] / Samples);
                }
            }
    }

    std::vector<std::array<Range, 3>> m_squares;
    int m_columns = 0;
};
