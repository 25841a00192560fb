#pragma once

#include "words/Grid.h"
#include "words/LetterGraph.h"
#include "words/SimpleBoardSquare.h"
#include "words/solver/FoundSolution.h"
#include "words/solver/HandTiles.h"
#include "words/solver/LineSearch.h"
#include "words/solver/UnsaidWords.h"
#include "words/solver/WordCandidates.h"

#include <memory>
#include <span>
#include <stop_token>
#include <string>
#include <vector>

namespace Solver {

// Finds every move that a hand can make on a board. Create it on the main thread: the constructor copies the board and
// the hand, so that `FindSolutions` may run on any thread.
//
// The moves have a fixed order: those along rows from the top down, then those along columns from the left; within a
// line by the index of the word in the list of words, then by the square on which the word starts. A single tile that
// makes a word both ways is listed for its row and for its column.
class FastSolverThread {
public:
    FastSolverThread(const Grid<SimpleBoardSquare>& board, std::span<const std::shared_ptr<Tile>> hand,
                     std::shared_ptr<const LetterGraph> letterGraph, std::shared_ptr<const WordCandidates> words,
                     std::shared_ptr<const UnsaidWords> unsaidWords = nullptr);

    // If asked to stop, ends early with the moves that were found so far.
    void FindSolutions(std::stop_token stop = {});
    const std::vector<FoundSolution>& GetSolutions() const { return m_solutions; }

private:
    void CheckCrossingWord(LineSquare& square, const Line& crossingLine, size_t position) const;
    bool IsUnsaid(const std::string& word) const { return m_unsaidWords && m_unsaidWords->contains(word); }
    void AddSolution(const LineSearch::Move& move);

    std::shared_ptr<const LetterGraph> m_graph;
    std::shared_ptr<const WordCandidates> m_words;
    std::shared_ptr<const UnsaidWords> m_unsaidWords;
    HandTiles m_hand;
    std::vector<Line> m_rows;
    std::vector<Line> m_columns;
    std::vector<FoundSolution> m_solutions;
};

} // namespace Solver
