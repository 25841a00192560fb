/*
 * Turns a board and a hand into a list of scored moves. The constructor copies each square into a
 * row and a column, with the letters of the hand that might go there. `FindSolutions` first
 * narrows these letters to what the crossing tiles allow, then lets `LineSearch` find words along
 * the lines, and `AddSolution` scores them. The search relies on the narrowed letters, so this
 * order matters. `m_solutions` has no lock, so read it once `FindSolutions` has returned.
 */
#include "words/solver/FastSolverThread.h"

#include "platform/log/Debug.h"
#include "words/Letters.h"
#include "words/Points.h"
#include "words/Stopwatch.h"
#include "words/WordScore.h"

#include <string>
#include <utility>

namespace Solver {

namespace {

// A free square gets all letters of the hand for now; `CheckCrossingWord` narrows them later. A
// square that is marked as filled but has no tile counts as free.
LineSquare MakeSquare(const SimpleBoardSquare& square, int x, int y, LetterSet hand)
{
    LineSquare result{.x = static_cast<uint8_t>(x), .y = static_cast<uint8_t>(y)};
    if (square.m_blocked > 0) return result; // no letter fits
    result.letterMultiplier = square.m_letterMultiplier;
    result.wordMultiplier = square.m_wordMultiplier;
    if (square.m_filled && square.m_filledWith) {
        result.letter = static_cast<uint8_t>(square.m_filledWith->m_letter);
        result.tileScore = square.m_filledWith->m_score;
        result.letters = LetterSet(result.letter);
        result.isAnchor = true;
    } else {
        result.isAnchor = square.m_startSquare;
        result.letters = hand;
    }
    return result;
}

void AddTile(WordScore& word, const LineSquare& square, int32_t tileScore)
{
    word.AddTile(tileScore, square.letterMultiplier, square.wordMultiplier);
}

} // namespace

FastSolverThread::FastSolverThread(const Grid<SimpleBoardSquare>& board, std::span<const std::shared_ptr<Tile>> hand,
                                   std::shared_ptr<const LetterGraph> letterGraph,
                                   std::shared_ptr<const WordCandidates> words,
                                   std::shared_ptr<const UnsaidWords> unsaidWords)
    : m_graph(letterGraph ? std::move(letterGraph) : std::make_shared<LetterGraph>()),
      m_words(words ? std::move(words) : std::make_shared<WordCandidates>()),
      m_unsaidWords(std::move(unsaidWords)),
      m_hand(hand)
{
    // Each line ends with an unusable square, so that a loop over its tiles needn't check for the end.
    m_rows.assign(board.Height(), Line(board.Width() + 1));
    // Each square is kept twice because the copies will differ: the one in a row gets the limits
    // of the word down its column, and the other way round. Found moves point into these lines, so
    // the lines must not be resized later.
    m_columns.assign(board.Width(), Line(board.Height() + 1));
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y)
            m_rows[y][x] = m_columns[x][y] = MakeSquare(board(x, y), x, y, m_hand.All().letters);
}

void FastSolverThread::FindSolutions(std::stop_token stop)
{
    const Stopwatch watch;
    for (size_t x = 0; x < m_columns.size(); ++x)
        for (size_t y = 0; y < m_rows.size(); ++y) {
            CheckCrossingWord(m_rows[y][x], m_columns[x], y);
            CheckCrossingWord(m_columns[x][y], m_rows[y], x);
        }
    watch.Log("Phase 1: Time taken: ");

    const Stopwatch searchWatch;
    LineSearch search(*m_graph, m_hand, std::move(stop));
    const auto found = search.Find(m_rows, m_columns);
    size_t count = 0;
    for (const auto& moves : found)
        count += moves.size();
    m_solutions.reserve(count);
    for (const auto& moves : found)
        for (const auto& move : moves)
            if (move.wordIndex < m_words->size()) AddSolution(move); // a damaged list may lack the last words
    Debug::Log("Found " + std::to_string(m_solutions.size()) + " candidates");
    searchWatch.Log("Phase 2 time taken: ");
    watch.Log();
}

// Limits the letters of a free square to those that make a word with the tiles before and after it on the crossing
// line.
void FastSolverThread::CheckCrossingWord(LineSquare& square, const Line& crossingLine, size_t position) const
{
    if (square.letter != 0 || square.letters.IsEmpty()) return;
    size_t start = position;
    while (start > 0 && crossingLine[start - 1].letter != 0)
        --start;
    if (start == position && crossingLine[position + 1].letter == 0) return; // no tile before or after the square

    square.isAnchor = true;
    square.letters = {};
    // Holds only the tiles that already lie on the crossing line. The square's own multipliers
    // follow in `AddSolution`, once the placed tile is known: tiles of 3 and 1 points give 4 here,
    // and a tile of 2 on a double letter makes that 8.
    WordScore& score = square.crossingScore.emplace();
    uint32_t node = m_graph->Start();
    std::string before, after;
    for (size_t i = start; i < position; ++i) {
        Letters::Append(before, crossingLine[i].letter);
        AddTile(score, crossingLine[i], crossingLine[i].tileScore);
        node = m_graph->Follow(node, crossingLine[i].letters);
    }
    for (size_t i = position + 1; crossingLine[i].letter != 0; ++i) {
        Letters::Append(after, crossingLine[i].letter);
        AddTile(score, crossingLine[i], crossingLine[i].tileScore);
    }

    // With C before and T after the square, A is kept only if the hand has an A and the graph
    // contains CAT. The way to the square is the same for all letters, but the tiles after it have
    // to be followed anew for each. If no letter passes, the set stays empty and nothing can be
    // placed here.
    for (const LetterSet letter : m_graph->LettersAfter(node) & m_hand.All().letters) {
        const uint32_t first = m_graph->Follow(node, letter);
        uint32_t last = first;
        for (size_t i = position + 1; crossingLine[i].letter != 0; ++i)
            last = m_graph->Follow(last, crossingLine[i].letters);
        if (m_graph->isEndWord(last) && !IsUnsaid(before + Letters::ToText(char16_t{m_graph->readChar(first)}) + after))
            square.letters.Add(letter);
    }
}

void FastSolverThread::AddSolution(const LineSearch::Move& move)
{
    FoundSolution& solution = m_solutions.emplace_back();
    std::string word;
    WordScore wordScore;
    int32_t crossingScore = 0;
    int32_t crossingWords = 0;
    const uint8_t* placed = move.tiles.data();
    // The span covers the board's tiles as well as the free squares, while `move.tiles` has
    // indices just for the latter. A word of 5 squares with 2 tiles of the board thus reads 3
    // indices.
    for (const LineSquare& square : std::span(move.start, move.length)) {
        if (square.letter != 0) {
            Letters::Append(word, square.letter);
            AddTile(wordScore, square, square.tileScore);
            continue;
        }
        const Tile& tile = m_hand[*placed++];
        Letters::Append(word, static_cast<uint8_t>(tile.m_letter));
        AddTile(wordScore, square, tile.m_score);
        int32_t score = 0;
        if (square.crossingScore) {
            // A copy, since other moves may put other tiles on the same square. The square's
            // multipliers count in both words.
            WordScore crossing = *square.crossingScore;
            AddTile(crossing, square, tile.m_score);
            score = crossing.Get();
        }
        crossingScore = Points::Sum(crossingScore, score);
        crossingWords += score > 0; // words without points don't count, here and below
        solution.Add(tile.m_id, square.x, square.y, score > 0);
    }
    const int32_t score = Points::Sum(wordScore.Get(), crossingScore);
    solution.SetExpectedMoveResult(MoveResultSimple(/*isValid=*/true, score, std::move(word)), crossingWords);
    // This has to come last, since `solution` refers to the element that is removed. The word is
    // read from the result because `word` was moved into it.
    if (IsUnsaid(solution.GetExpectedMoveResult()->GetWord())) m_solutions.pop_back(); // only players may lay this word
}

} // namespace Solver
