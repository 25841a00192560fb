#pragma once

#include "words/Grid.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

// The layout of a board, drawn in assets/boards/NAME.json, one character a square ("." plain, "S" start, "l" and "t"
// letter times 2 and 3, "w" and "W" word times 2 and 3):
//
//     {"rows": [".W..t..W.", …]}
class BoardTemplate {
public:
    enum class SquareType : int32_t { Normal = 0, StartSpace = 1, MultiplyWord = 2, MultiplyLetter = 3 };

    struct BoardTemplateSquare {
        SquareType m_squareType = SquareType::Normal;
        int32_t m_multiplier = 0; // 2 or 3 if the type multiplies
    };

    // The largest number of columns, and of rows.
    static constexpr int LongestLine = 32;

    BoardTemplate() = default;
    BoardTemplate(int width, int height) : m_width(width), m_height(height), m_grid(static_cast<size_t>(width) * height)
    {
    }

    // Templates refer to a board as "board:ferry_lines".
    static constexpr std::string_view AssetPrefix = "board";
    static std::shared_ptr<const BoardTemplate> Load(std::string_view name);

    SquareType GetSquareType(int x, int y) const { return GetSquare(x, y).m_squareType; }
    const BoardTemplateSquare& GetSquare(int x, int y) const { return m_grid[x + static_cast<size_t>(y) * m_width]; }

    int32_t m_width = 0;
    int32_t m_height = 0;
    std::vector<BoardTemplateSquare> m_grid; // row after row
};
