/*
 * Turns a board drawn as rows of text into a grid of squares. The whole drawing is checked before
 * the first square is filled, so that loading gives either a complete board or null.
 */
#include "words/BoardTemplate.h"

#include "platform/files/AuthoredRecord.h"

#include <algorithm>

namespace {

struct Drawing {
    std::vector<std::string> rows;
    FIELDS(Drawing, rows)
};

// The position of a mark is the index of its square: "l" is at 2, and `Squares[2]` multiplies a
// letter by 2.
constexpr std::string_view Marks = ".SltwW"; // what each mark stands for is listed below, in the same order
constexpr BoardTemplate::BoardTemplateSquare Squares[] = {
    {BoardTemplate::SquareType::Normal, 0},         {BoardTemplate::SquareType::StartSpace, 0},
    {BoardTemplate::SquareType::MultiplyLetter, 2}, {BoardTemplate::SquareType::MultiplyLetter, 3},
    {BoardTemplate::SquareType::MultiplyWord, 2},   {BoardTemplate::SquareType::MultiplyWord, 3},
};

} // namespace

std::shared_ptr<const BoardTemplate> BoardTemplate::Load(std::string_view name)
{
    const std::string path = "boards/" + std::string(name) + ".json";
    const auto drawing = LoadAuthored<Drawing>(path);
    if (!drawing) return nullptr;

    const auto& rows = drawing->rows;
    // The first row sets the width for all. Without rows it is 0, which must be rejected
    // separately, since `all_of` accepts an empty list.
    const size_t width = rows.empty() ? 0 : rows[0].size();
    const auto fits = [&](const std::string& row) {
        return row.size() == width && row.find_first_not_of(Marks) == std::string::npos;
    };
    if (width == 0 || std::max(width, rows.size()) > LongestLine || !std::ranges::all_of(rows, fits)) {
        Debug::LogError(path + ": up to " + std::to_string(LongestLine) + " rows must have the same length of up to " +
                        std::to_string(LongestLine) + ", and only the marks " + std::string(Marks));
        return nullptr;
    }

    auto board = std::make_shared<BoardTemplate>(static_cast<int>(width), static_cast<int>(rows.size()));
    // `find` always succeeds here, because `fits` has let only known marks through. In a board 15
    // squares wide, the square at x = 3, y = 2 has the index 3 + 2 * 15 = 33.
    for (size_t y = 0; y < rows.size(); ++y)
        for (size_t x = 0; x < width; ++x)
            board->m_grid[x + y * width] = Squares[Marks.find(rows[y][x])];
    return board;
}
