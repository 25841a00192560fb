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

LineSquare MakeSquare(const SimpleBoardSquare& square, LetterSet hand)
{
    LineSquare result;
    if (square.m_blocked > 0) return result;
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
    m_rows.assign(board.Height(), Line(board.Width() + 1));
    m_columns.assign(board.Width(), Line(board.Height() + 1));
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y)
            m_rows[y][x] = m_columns[x][y] = MakeSquare(board(x, y), m_hand.All().letters);
}

void FastSolverThread::FindSolutions(std::stop_token stop)
{
    const Stopwatch watch;
    m_hand.FindBeginnings(*m_graph);
    CheckCrossingWords(m_rows, m_columns);
    CheckCrossingWords(m_columns, m_rows);
    watch.Log("Phase 1: Time taken: ");

    const Stopwatch searchWatch;
    m_solutions.reserve(512); // enough for most boards
    LineSearch search(*m_graph, m_hand);
    for (const bool horizontal : {true, false}) {
        const auto& lines = horizontal ? m_rows : m_columns;
        for (int line = 0; line < static_cast<int>(lines.size()) && !stop.stop_requested(); ++line)
            for (const auto& move : search.Find(lines[line])) {
                if (move.place >= m_words->size()) continue; // a damaged list may lack the last words
                m_solutions.push_back(MakeSolution(move, search.PlacedTiles(move), line, horizontal));
                if (IsUnsaid(m_solutions.back().GetExpectedMoveResult()->GetWord())) m_solutions.pop_back();
            }
    }
    Debug::Log("Found " + std::to_string(m_solutions.size()) + " candidates");
    searchWatch.Log("Phase 2 time taken: ");
    watch.Log();
}

void FastSolverThread::CheckCrossingWords(std::vector<Line>& lines, const std::vector<Line>& crossingLines) const
{
    for (int line = 0; line < static_cast<int>(lines.size()); ++line)
        for (int position = 0; position < static_cast<int>(crossingLines.size()); ++position)
            if (lines[line][position].letter == 0 && !lines[line][position].letters.IsEmpty())
                CheckCrossingWord(lines[line][position], crossingLines[position], line);
}

// Leaves only those letters on a free square that make a word with the tiles before and after it on the crossing line.
void FastSolverThread::CheckCrossingWord(LineSquare& square, const Line& crossingLine, int position) const
{
    int start = position;
    while (start > 0 && crossingLine[start - 1].letter != 0)
        --start;
    if (start == position && crossingLine[position + 1].letter == 0) return;

    square.isAnchor = true;
    square.hasCrossingWord = true;
    square.letters = {};
    uint32_t list = m_graph->Root();
    std::string before, after;
    for (int i = start; i < position; ++i) {
        Letters::Append(before, crossingLine[i].letter);
        AddTile(square.crossingScore, crossingLine[i], crossingLine[i].tileScore);
        list = m_graph->getOffset(m_graph->FindInList(list, crossingLine[i].letter));
    }
    for (int i = position + 1; crossingLine[i].letter != 0; ++i) {
        Letters::Append(after, crossingLine[i].letter);
        AddTile(square.crossingScore, crossingLine[i], crossingLine[i].tileScore);
    }

    for (const LetterSet letter : m_graph->LettersFrom(list) & m_hand.All().letters) {
        const uint32_t first = m_graph->Pick(list, letter);
        uint32_t node = first;
        for (int i = position + 1; node != 0 && crossingLine[i].letter != 0; ++i)
            node = m_graph->FindInList(m_graph->getOffset(node), crossingLine[i].letter);
        if (m_graph->isEndWord(node) && !IsUnsaid(before + Letters::ToText(char16_t{m_graph->readChar(first)}) + after))
            square.letters.Add(letter);
    }
}

FoundSolution FastSolverThread::MakeSolution(const LineSearch::Move& move, const uint8_t* tiles, int line,
                                             bool horizontal) const
{
    const LineSquare* squares = &(horizontal ? m_rows : m_columns)[line][move.start];
    std::vector<FoundSolution::MovePair> moves;
    moves.reserve(move.length);
    std::string word;
    WordScore wordScore;
    int32_t crossingScore = 0;
    int32_t crossingWords = 0;
    for (int i = 0; i < move.length; ++i) {
        const LineSquare& square = squares[i];
        if (square.letter != 0) {
            AddTile(wordScore, square, square.tileScore);
            Letters::Append(word, square.letter);
            continue;
        }
        const Tile& tile = m_hand[tiles[i]];
        Letters::Append(word, static_cast<uint8_t>(tile.m_letter));
        AddTile(wordScore, square, tile.m_score);
        int32_t score = 0;
        if (square.hasCrossingWord) {
            WordScore crossing = square.crossingScore;
            AddTile(crossing, square, tile.m_score);
            score = crossing.Get();
        }
        crossingScore = Points::Sum(crossingScore, score);
        crossingWords += score > 0;
        const int position = move.start + i;
        moves.push_back({tile.m_id, horizontal ? position : line, horizontal ? line : position, score > 0});
    }
    const int32_t score = Points::Sum(wordScore.Get(), crossingScore);
    return FoundSolution(std::move(moves), MoveResultSimple(true, score, std::move(word)), crossingWords);
}

} // namespace Solver
