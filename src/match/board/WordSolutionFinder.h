#pragma once

#include "platform/objects/Singleton.h"
#include "words/solver/FoundSolution.h"

#include <functional>
#include <memory>
#include <vector>

class GameBoard;
class PlayerHand;

// Finds the moves that a hand of tiles allows. The search runs in a thread of its own.
class WordSolutionFinder : public Singleton<WordSolutionFinder> {
public:
    using OnFoundSolutions = std::function<void(std::vector<FoundSolution> solutions)>;

    // Calls back once, in the frame after the search has ended, with the moves in the solver's order.
    void FindSolutions(const GameBoard& board, OnFoundSolutions onFoundSolutions, const PlayerHand& hand);
    // Stops the latest search early. It still calls back, with the moves found so far.
    void KillSolver();

private:
    struct Search;
    static Sequence WaitForThreadEnd(std::shared_ptr<Search> search, OnFoundSolutions onFoundSolutions);

    std::shared_ptr<Search> m_latest;
    PUBLISH(WordSolutionFinder, Singleton<WordSolutionFinder>)
};
