#include "match/state/MatchTables.h"
#include "platform/log/Log.h"
#include "tests/support/WordData.h"
#include "words/solver/FastSolverThread.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>
#include <sstream>

namespace {

using Board = Grid<SimpleBoardSquare>;
using Hand = std::vector<std::shared_ptr<Tile>>;

constexpr int64_t NoOwner = 0; // for `Tile`

// Puts a tile on the square, as if it was played in an earlier move.
void Lay(Board& board, int x, int y, char16_t letter, int score)
{
    board(x, y).m_filled = board(x, y).m_locked = board(x, y).m_bonusUsed = true;
    board(x, y).m_letterMultiplier = board(x, y).m_wordMultiplier = 1;
    const int id = 100 + x + 20 * y; // no tile in the hand has it
    board(x, y).m_filledWith = std::make_shared<Tile>(letter, score, id, NoOwner);
}

Hand MakeHand(std::u16string_view letters, int score = 1)
{
    Hand hand;
    for (const char16_t letter : letters)
        hand.push_back(std::make_shared<Tile>(letter, score, static_cast<int>(hand.size()), NoOwner));
    return hand;
}

// Returns, for example, "CAT=12 1: 0(1,2) 1(2,2)+": the word, its score, the number of crossing words, and the id and
// position of each tile, with a "+" if the tile makes a crossing word.
std::string Describe(const FoundSolution& solution)
{
    std::ostringstream text;
    const auto& result = solution.GetExpectedMoveResult();
    text << result->GetWord() << "=" << result->GetScore() << " " << solution.GetCrossingWordCount() << ":";
    for (int i = 0; i < solution.GetNumTilesToUse(); ++i) {
        const auto& move = solution.GetMoveAtIndex(i);
        text << " " << move.m_tileId << "(" << move.m_x << "," << move.m_y << ")"
             << (move.m_hasCrossingWord ? "+" : "");
    }
    return text.str();
}

std::vector<std::string> Solve(const Board& board, const Hand& hand, const WordData& words)
{
    const Log::Capture quiet;
    Solver::FastSolverThread solver(board, hand, words.graph, words.list);
    solver.FindSolutions();
    std::vector<std::string> moves;
    for (const auto& solution : solver.GetSolutions())
        moves.push_back(Describe(solution));
    return moves;
}

// Finds the moves in a slow and simple way: tries every word of the list at every position, and checks the rules.
class BruteForce {
public:
    BruteForce(const Board& board, const Hand& hand, const WordData& words)
        : m_board(board), m_hand(hand), m_words(words)
    {
    }

    std::vector<std::string> Solve()
    {
        for (const bool across : {true, false}) {
            m_across = across;
            for (m_line = 0; m_line < (across ? m_board.Height() : m_board.Width()); ++m_line)
                for (size_t word = 0; word < m_words.list->size(); ++word)
                    for (int start = 0; start < (across ? m_board.Width() : m_board.Height()); ++start)
                        Try((*m_words.list)[word], start);
        }
        return m_moves;
    }

private:
    struct Run { // a row of tiles without gaps
        std::string word;
        int score = 0;
        size_t length = 0;
    };

    void Try(const Solver::WordCandidate& word, int start)
    {
        Board board = m_board;
        Hand remaining = m_hand;
        std::vector<FoundSolution::MovePair> placed;
        bool isAnchored = false;
        int position = start;
        for (const uint8_t letter : word.Bytes()) {
            const auto [x, y] = At(position++);
            if (!board.Contains(x, y) || board(x, y).m_blocked > 0) return;
            if (board(x, y).m_filled) {
                if (board(x, y).m_filledWith->m_letter != letter) return;
                isAnchored = true;
                continue;
            }
            const auto tile =
                std::find_if(remaining.begin(), remaining.end(), [&](auto& tile) { return tile->m_letter == letter; });
            if (tile == remaining.end()) return;
            isAnchored |= board(x, y).m_startSquare;
            board(x, y).m_filled = true;
            board(x, y).m_filledWith = *tile;
            placed.push_back({(*tile)->m_id, x, y, false});
            remaining.erase(tile);
        }
        const auto [x, y] = At(start);
        const Run main = Read(board, x, y, m_across);
        // `main` is longer than the word if there are tiles right before or behind it.
        if (placed.empty() || main.length != word.Length()) return;

        int crossingScore = 0;
        int crossingWords = 0;
        for (auto& move : placed) {
            const Run crossing = Read(board, move.m_x, move.m_y, !m_across);
            if (crossing.length < 2) continue;
            if (!std::binary_search(m_words.words.begin(), m_words.words.end(), crossing.word)) return;
            isAnchored = true;
            move.m_hasCrossingWord = crossing.score > 0; // the solver doesn't count crossing words without a score
            crossingWords += move.m_hasCrossingWord;
            crossingScore += crossing.score;
        }
        if (!isAnchored) return;
        FoundSolution solution(placed);
        solution.SetExpectedMoveResult(MoveResultSimple(/*isValid=*/true, main.score + crossingScore, word.Word()),
                                       crossingWords);
        m_moves.push_back(Describe(solution));
    }

    std::pair<int, int> At(int position) const
    {
        return m_across ? std::pair(position, m_line) : std::pair(m_line, position);
    }

    // The word through a square, with the bonuses of the squares that the move fills.
    Run Read(const Board& board, int x, int y, bool across) const
    {
        const int stepX = across;
        const int stepY = !across;
        const auto isFilled = [&](int x, int y) { return board.Contains(x, y) && board(x, y).m_filled; };
        while (isFilled(x - stepX, y - stepY))
            x -= stepX, y -= stepY;
        Run run;
        int multiplier = 1;
        for (; isFilled(x, y); x += stepX, y += stepY) {
            const auto& square = board(x, y);
            run.word += static_cast<char>(square.m_filledWith->m_letter);
            run.score += square.m_filledWith->m_score * square.m_letterMultiplier;
            multiplier *= square.m_wordMultiplier;
            ++run.length;
        }
        run.score *= multiplier;
        return run;
    }

    const Board& m_board;
    const Hand& m_hand;
    const WordData& m_words;
    bool m_across = true;
    int m_line = 0;
    std::vector<std::string> m_moves;
};

} // namespace

TEST(Solver, ListsMovesInTheirOrderWithTheirScores)
{
    const WordData words({"AT", "CAT", "CATS", "SAT", "TA"});
    Board board(5, 5);
    board(2, 2).m_startSquare = true;
    board(2, 1).m_wordMultiplier = 2;
    Lay(board, 1, 2, 'C', 3);
    Lay(board, 2, 2, 'A', 1);
    Lay(board, 3, 2, 'T', 1);

    std::vector<std::string> moves; // the words across come first, row by row, and then those down
    for (const auto& move : Solve(board, MakeHand(u"SAT"), words))
        moves.push_back(move.substr(0, move.find(' ')));
    EXPECT_EQ(moves, (std::vector<std::string>{"AT=4", "TA=10", "CATS=6", "AT=4", "TA=6", "CAT=5", "AT=2", "SAT=6",
                                               "TA=4", "AT=2", "SAT=3", "TA=2", "SAT=9"}));
}

// Uses random boards that may have been changed by boosters: with separate groups of tiles, stones, any bonuses, and
// tiles without a score.
TEST(Solver, FindsExactlyWhatTheRulesAllow)
{
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    const std::u16string letters = u"ABCÅÑ"; // the last two have the same bit in letter masks
    size_t found = 0;
    for (int i = 0; i < 600; ++i) {
        std::vector<std::string> texts;
        for (int word = 0; word < 40; ++word) {
            std::vector<uint8_t> text(2 + below(3));
            for (auto& letter : text)
                letter = static_cast<uint8_t>(letters[below(5)]);
            texts.push_back(Letters::ToText(text));
        }
        const WordData words(texts);

        Board board(3 + below(3), 3 + below(3));
        for (int x = 0; x < board.Width(); ++x)
            for (int y = 0; y < board.Height(); ++y) {
                auto& square = board(x, y);
                // One in four squares has a double letter, one in four a double word.
                square.m_letterMultiplier = 1 + below(8) / 6;
                square.m_wordMultiplier = 1 + below(8) / 6;
                if (below(4) == 0)
                    Lay(board, x, y, letters[below(5)], below(4));
                else if (below(8) == 0)
                    square.m_blocked = 1 + below(2);
                else
                    square.m_startSquare = below(10) == 0;
            }
        Hand hand;
        for (int tile = below(6); tile > 0; --tile)
            hand.push_back(std::make_shared<Tile>(letters[below(5)], below(5), tile, NoOwner));

        const auto expected = BruteForce(board, hand, words).Solve();
        ASSERT_EQ(Solve(board, hand, words), expected) << "board " << i;
        found += expected.size();
    }
    EXPECT_GT(found, 5000u) << "the boards have too few moves for a useful test";
}

TEST(FoundSolution, KeepsOnlyItsTilesWhenItIsSent)
{
    FoundSolution solution(MoveResultSimple(/*isValid=*/true, /*score=*/12, "TRAVELS"), /*crossingWordCount=*/1);
    for (int i = 0; i < 7; ++i)
        solution.Add(i, 3, i + 1, i == 0); // down column 3; the first tile makes the crossing word
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(ToProto(builder, solution));

    const auto received = FromProto(*flatbuffers::GetRoot<FoundSolutionProto>(builder.GetBufferPointer()));
    ASSERT_EQ(received->GetNumTilesToUse(), 7);
    for (int i = 0; i < 7; ++i)
        EXPECT_EQ(received->GetMoveAtIndex(i), (FoundSolution::MovePair{i, 3, i + 1, false})); // without the crossing
    EXPECT_FALSE(received->GetExpectedMoveResult());
}

// Unsaid words are those that players may lay, but bots never do.
TEST(Solver, FindsNoUnsaidWords)
{
    const WordData words({"AT", "TO"});
    Board board(3, 3);
    Lay(board, 0, 0, 'A', 1);
    const auto solve = [&](Solver::UnsaidWords unsaid) {
        const Log::Capture quiet;
        Solver::FastSolverThread solver(board, MakeHand(u"TO"), words.graph, words.list,
                                        std::make_shared<Solver::UnsaidWords>(std::move(unsaid)));
        solver.FindSolutions();
        std::vector<std::string> found;
        for (const FoundSolution& move : solver.GetSolutions())
            found.push_back(move.GetExpectedMoveResult()->GetWord());
        return found;
    };
    // Both words fit across and down. TO lies beside the A, with which it makes the crossing word AT.
    EXPECT_EQ(solve({}), (std::vector<std::string>{"AT", "TO", "AT", "TO"}));
    EXPECT_EQ(solve({"TO"}), (std::vector<std::string>{"AT", "AT"}));
    EXPECT_EQ(solve({"AT"}), std::vector<std::string>{}) << "AT was found as a word or as a crossing word";
}

TEST(Solver, FindsNothingWithoutTilesWordsOrTime)
{
    const WordData words({"AT"});
    Board board(3, 3);
    board(1, 1).m_startSquare = true;
    ASSERT_EQ(Solve(board, MakeHand(u"AT"), words).size(), 4u); // across and down, with either letter on the start
    EXPECT_TRUE(Solve(board, {}, words).empty());
    EXPECT_TRUE(Solve(board, MakeHand(u"AT"), WordData({})).empty());

    Solver::FastSolverThread withoutDictionary(board, MakeHand(u"AT"), /*letterGraph=*/nullptr, /*words=*/nullptr);
    withoutDictionary.FindSolutions();
    EXPECT_TRUE(withoutDictionary.GetSolutions().empty());

    std::stop_source stop;
    stop.request_stop();
    Solver::FastSolverThread stopped(board, MakeHand(u"AT"), words.graph, words.list);
    stopped.FindSolutions(stop.get_token());
    EXPECT_TRUE(stopped.GetSolutions().empty());
}
