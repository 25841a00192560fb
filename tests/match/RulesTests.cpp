#include "match/board/BoardEffectLoader.h"
#include "match/board/BoardWord.h"
#include "tests/support/MatchOfTest.h"
#include "words/solver/FastSolverThread.h"

#include <gtest/gtest.h>

#include <random>

namespace {

std::shared_ptr<const BoardTemplate> PlainBoard(int size, int startX, int startY)
{
    auto board = std::make_shared<BoardTemplate>(size, size);
    board->m_grid[startX + startY * size].m_squareType = BoardTemplate::SquareType::StartSpace;
    return board;
}

// Capitals are locked tiles, small letters the pending move. The start square is the third one in the third row.
struct Placement {
    const char* name;
    std::vector<std::string> rows;
    std::string word; // empty if the move breaks the rules
    int score = 0;
};

const Placement Placements[] = {
    {"nothing laid", {"....", "....", "....", "...."}, ""},
    {"one tile alone", {"....", "....", "..a.", "...."}, ""},
    {"first word on the start", {"....", "....", ".cat", "...."}, "CAT", 3},
    {"first word beside the start", {"....", "cat.", "....", "...."}, ""},
    {"no word", {"....", "....", ".tca", "...."}, ""},
    {"two lines", {"....", "..c.", ".at.", "...."}, ""},
    {"one tile lengthens a word", {"....", "....", "CATs", "...."}, "CATS", 4},
    {"across a locked tile", {"....", "....", "cAts", "...."}, "CATS", 4},
    {"two separate words", {"cat.", "....", "A.at", "...."}, ""},
    {"a gap", {"....", "....", "a..t", "...."}, ""},
    {"crossing word is wrong", {"CAT.", "..ta", "....", "...."}, ""},
    // Across, the A forms AT with the locked T.
    {"main word is down", {"....", ".c..", ".aT.", ".t.."}, "CAT", 5},
    // Across, the A forms CA, which is the main word. Down, it forms CAT, whose points are added.
    {"one tile, two words", {"....", "..C.", ".Ca.", "..T."}, "CA", 5},
};

} // namespace

TEST(Rules, PlacementsAreCheckedAndScored)
{
    for (const Placement& placement : Placements) {
        SCOPED_TRACE(placement.name);
        MatchOfTest match({"CAT", "CATS", "AT", "TA", "CA"});
        match.board.SetUpFrom(PlainBoard(4, 2, 2));
        size_t laid = 0;
        for (const bool locked : {true, false})
            for (int y = 0; y < 4; ++y)
                for (int x = 0; x < 4; ++x) {
                    const char letter = placement.rows[y][x];
                    if (letter == '.' || (letter < 'a') != locked) continue;
                    if (locked)
                        match.LayLocked(x, y, letter);
                    else
                        match.Lay(x, y, letter - 'a' + 'A'), ++laid;
                }
        const MoveResult result = match.board.VerifyAndScoreCurrentPlacement();
        EXPECT_EQ(result.IsValid(), !placement.word.empty());
        EXPECT_EQ(result.GetWord(), placement.word);
        EXPECT_EQ(result.GetScore(), placement.score);
        EXPECT_EQ(result.GetPlayedPositions().size(), laid);
        EXPECT_EQ(result.GetPrimaryWordPositions().size(), placement.word.size());
    }
}

TEST(Rules, BonusesCountOnceAndLongMovesMore)
{
    MatchOfTest match({"CABBAGE", "CABBAGES"});
    const auto layout = std::make_shared<BoardTemplate>(9, 9);
    layout->m_grid[0] = {BoardTemplate::SquareType::StartSpace, 0};
    layout->m_grid[1] = {BoardTemplate::SquareType::MultiplyWord, 2};
    layout->m_grid[2] = {BoardTemplate::SquareType::MultiplyLetter, 3};
    match.board.SetUpFrom(layout);
    for (int x = 0; x < 7; ++x)
        match.Lay(x, 0, u"CABBAGE"[x], 2);
    match.board.SetScoreModifier(3);
    const MoveResult first = match.board.VerifyAndScoreCurrentPlacement();
    // Seven tiles of 2 points, one of them three times, in a doubled word, with the bonus for seven tiles.
    // The score modifier triples all of it.
    EXPECT_EQ(first.GetScore(), 3 * ((7 * 2 + 2 * 2) * 2 + 50));

    match.board.LockInSubmission(first);
    match.board.SetScoreModifier(1);
    match.Lay(7, 0, 'S', 5);
    const MoveResult second = match.board.VerifyAndScoreCurrentPlacement();
    EXPECT_EQ(second.GetScore(), 7 * 2 + 5);
    match.board.LockInSubmission(second);
    ASSERT_EQ(match.board.GetAllBoardWords().size(), 2u);
    match.board.RemoveLastMove();
    EXPECT_EQ(match.board.GetAllBoardWords().at(0)->GetPlayedPositions().size(), 7u);

    // Boosters can raise scores without limit. The sum must not overflow, which the sanitizer would report.
    match.board.GetSquare(7, 0).GetCurrentTile()->GetTile()->m_score = 2'000'000'000;
    match.board.SetScoreModifier(7);
    match.Lay(8, 0, 'S', 2'000'000'000);
    match.board.VerifyAndScoreCurrentPlacement();
}

namespace {

// The score of each valid move. A move is described as "0,1=A 0,2=B ".
using Moves = std::map<std::string, int>;

// Lays the tiles onto the board in every line without gaps, and asks the board whether the move is valid.
class AllPlacements {
public:
    AllPlacements(GameBoard& board, std::vector<ActiveLetterTile*> tiles) : m_board(board), m_tiles(std::move(tiles)) {}

    Moves Find()
    {
        for (int y = 0; y < m_board.Height(); ++y)
            for (int x = 0; x < m_board.Width(); ++x) {
                LayFrom(x, y, 1, 0); // across
                LayFrom(x, y, 0, 1); // down
            }
        return m_accepted;
    }

private:
    // Lays each of the remaining tiles on the next free square from (x, y) on, and then the others behind it.
    void LayFrom(int x, int y, int stepX, int stepY)
    {
        while (m_board.IsInBounds(x, y) && m_board.GetSquare(x, y).IsFilled())
            x += stepX, y += stepY;
        if (!m_board.IsInBounds(x, y) || m_board.GetSquare(x, y).IsBlocked()) return;
        BoardSquare& square = m_board.GetSquare(x, y);
        for (ActiveLetterTile*& remaining : m_tiles) {
            ActiveLetterTile* tile = std::exchange(remaining, nullptr);
            if (!tile) continue;
            square.SetContainedTileWithoutPlacement(tile, /*sendSquareModified=*/false);
            const MoveResult result = m_board.VerifyAndScoreCurrentPlacement();
            if (result.IsValid()) m_accepted[Describe(result)] = result.GetScore();
            LayFrom(x + stepX, y + stepY, stepX, stepY);
            square.SetContainedTileWithoutPlacement(nullptr, /*sendSquareModified=*/false);
            remaining = tile;
        }
    }

    static std::string Describe(const MoveResult& result)
    {
        std::string text;
        for (const auto& square : result.GetPlayedPositions())
            text += std::to_string(square->GetX()) + ',' + std::to_string(square->GetY()) + '=' +
                    static_cast<char>(square->GetCurrentTile()->GetTile()->m_letter) + ' ';
        return text;
    }

    GameBoard& m_board;
    std::vector<ActiveLetterTile*> m_tiles;
    Moves m_accepted;
};

} // namespace

TEST(Rules, AcceptExactlyTheMovesOfTheSolver)
{
    constexpr int Size = 7;
    std::minstd_rand random(7);
    size_t moves = 0, longWords = 0;
    for (int round = 0; round < 25; ++round) {
        SCOPED_TRACE(round);
        std::vector<std::string> words;
        for (int i = 0; i < 40; ++i) {
            std::string& word = words.emplace_back(2 + random() % 3, ' ');
            for (char& letter : word)
                letter = "ABC"[random() % 3];
        }
        // Long words would be rare by chance, so the middle part of one is laid on the board first.
        const std::string middle = words[0] + words[1].front();
        words.insert(words.end(), {"A" + middle, middle + "B", "A" + middle + "B"});
        MatchOfTest match(words);
        const auto layout = std::make_shared<BoardTemplate>(Size, Size);
        for (auto& square : layout->m_grid)
            if (random() % 4 == 0) // a start square, or a bonus for a word or a letter
                square = {static_cast<BoardTemplate::SquareType>(1 + random() % 3), 2 + static_cast<int>(random() % 2)};
        match.board.SetUpFrom(layout);
        for (size_t i = 0; i < middle.size(); ++i)
            match.LayLocked(static_cast<int>(i) + 1, round % Size, middle[i], 2);
        // Boosters leave lone tiles and stones behind.
        for (int i = 0; i < round / 2; ++i) {
            const int x = static_cast<int>(random() % Size), y = static_cast<int>(random() % Size);
            if (match.board.GetSquare(x, y).IsFilled() || match.board.GetSquare(x, y).IsBlocked()) continue;
            if (random() % 4 == 0)
                BoardEffectLoader::Instance()->InstantiateStone(match.board.GetSquare(x, y));
            else
                match.LayLocked(x, y, "ABC"[random() % 3], 2);
        }
        std::vector<ActiveLetterTile*> tiles;
        for (const char letter : {'A', 'B', "ABC"[random() % 3]})
            tiles.push_back(&match.Deal(letter, letter - 'A' + 1));

        Solver::FastSolverThread solver(match.board.GetBoardState(), match.hand.GetAllUnlockedTiles(),
                                        match.flow.GetDictionary().GetLetterGraph(),
                                        match.flow.GetDictionary().GetWordListCache());
        solver.FindSolutions();
        Moves found;
        for (const FoundSolution& solution : solver.GetSolutions()) {
            std::string text;
            std::map<std::pair<int, int>, char> letters; // by square, in the order of `AllPlacements::Describe`
            for (int i = 0; i < solution.GetNumTilesToUse(); ++i) {
                const auto& move = solution.GetMoveAtIndex(i);
                letters[{move.m_x, move.m_y}] =
                    static_cast<char>(match.bag.GetActiveTileWithId(move.m_tileId)->GetTile()->m_letter);
            }
            for (const auto& [square, letter] : letters)
                text += std::to_string(square.first) + ',' + std::to_string(square.second) + '=' + letter + ' ';
            found[text] = solution.GetExpectedMoveResult()->GetScore();
            longWords += solution.GetExpectedMoveResult()->GetWord().size() > 5;
        }
        EXPECT_EQ(AllPlacements(match.board, tiles).Find(), found);
        moves += found.size();
    }
    EXPECT_GT(moves, 500u) << "the random boards allow too few moves for this test";
    EXPECT_GT(longWords, 10u) << "the random boards allow too few long words for this test";
}
