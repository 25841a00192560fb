#pragma once

#include "platform/drawing/Screen.h"
#include "platform/drawing/Texture.h"
#include "platform/objects/World.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <vector>

// What a view looks like: how dark and how bright the colours of each small square of the screen get within a second. A
// comparison of two looks finds what is missing or elsewhere, but allows a flame to flicker and a tile to float.
class LookOfView {
public:
    // Lets the world run meanwhile.
    explicit LookOfView(World& world)
    {
        for (int moment = 0; moment < Moments; ++moment) {
            for (int frame = 0; moment > 0 && frame < 4; ++frame) // the first picture is taken at once
                world.Step(0.1);
            Add(*Screen::Capture());
        }
    }

    // Returns "" if both look the same. Otherwise names the place of the largest difference, in pixels from the lower
    // left corner.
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
        return std::to_string(count) + " colours of squares differ, by up to " + std::to_string(worst) + " at " +
               std::to_string(worstSquare % m_columns * SquareSize) + ", " +
               std::to_string(worstSquare / m_columns * SquareSize);
    }

private:
    static constexpr int Moments = 3;
    static constexpr int SquareSize = 10, SampleDistance = 2; // in pixels
    static constexpr int SamplesPerSquare = (SquareSize / SampleDistance) * (SquareSize / SampleDistance);
    static constexpr int MaxGap = 28; // a larger gap between two ranges of a colour, 0 … 255, is a difference

    struct Range { // empty at first
        int low = 255, high = 0;
    };

    // Widens the squares' ranges by the colours of this picture.
    void Add(const Texture& picture)
    {
        m_columns = picture.GetWidth() / SquareSize;
        const int rows = picture.GetHeight() / SquareSize;
        m_squares.resize(static_cast<size_t>(m_columns * rows));
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < m_columns; ++column) {
                std::array<int, 3> sum{};
                for (int y = 0; y < SquareSize; y += SampleDistance)
                    for (int x = 0; x < SquareSize; x += SampleDistance) {
                        const Pixel pixel = picture.GetPixel(column * SquareSize + x, row * SquareSize + y);
                        sum[0] += pixel.r;
                        sum[1] += pixel.g;
                        sum[2] += pixel.b;
                    }
                for (size_t color = 0; color < 3; ++color) {
                    Range& range = m_squares[static_cast<size_t>(row * m_columns + column)][color];
                    range.low = std::min(range.low, sum[color] / SamplesPerSquare);
                    range.high = std::max(range.high, sum[color] / SamplesPerSquare);
                }
            }
    }

    std::vector<std::array<Range, 3>> m_squares; // red, green and blue of each
    int m_columns = 0;
};
