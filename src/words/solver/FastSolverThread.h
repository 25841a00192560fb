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

// Finds every move that a hand can make on a board. Made on the main thread, where it copies what others may change;
// then it may run on another.
//
// The moves come in a fixed order: along rows from the top down, then along columns from the left; within a line by the
// word's place in the list of words, then by where it starts. A single tile that makes a word both ways is listed for
// its row and for its column.
class FastSolverThread {
public:
    FastSolverThread(const Grid<SimpleBoardSquare>& board, std::span<const std::shared_ptr<Tile>> hand,
                     std::shared_ptr<const LetterGraph> letterGraph, std::shared_ptr<const WordCandidates> words,
                     std::shared_ptr<const UnsaidWords> unsaidWords = nullptr);

    // Ends early, with the moves found so far, when asked to stop.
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
