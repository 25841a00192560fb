/*
 * Requests word searches for a hand of three known tiles and compares the number of solutions with
 * a count made by hand. No result may arrive within the request itself. The callbacks come with
 * the next frame, and a stopped search owes its callback as well.
 */
#include "match/board/WordSolutionFinder.h"
#include "match/tiles/ActiveLetterTileModifier.h"
#include "tests/support/MatchOfTest.h"

#include <gtest/gtest.h>

TEST(WordSolutionFinder, CallsBackOnceForEachSearchInTheNextFrame)
{
    MatchOfTest match({"CAT", "AT", "TA"});
    WordSolutionFinder& finder = *WordSolutionFinder::Instance();
    finder.KillSolver(); // does nothing before the first search
    for (const char letter : std::string("CAT"))
        match.Deal(letter);

    std::vector<size_t> first, second;
    finder.FindSolutions(match.board, [&](auto solutions) { first.push_back(solutions.size()); }, match.hand);
    // The first search must still find CAT, so a request has to work with the hand as it was at
    // the call: 14 solutions with the C, 8 without it.
    match.hand.GetAtIndex(0)->GetTileModifier()->AddBlocker();
    finder.FindSolutions(match.board, [&](auto solutions) { second.push_back(solutions.size()); }, match.hand);
    EXPECT_TRUE(first.empty() && second.empty());
    match.world.Step();
    // Each word can lie across or down, and each of its letters can cover the start square.
    EXPECT_EQ(first, std::vector<size_t>{2 * (3 + 2 + 2)});
    EXPECT_EQ(second, std::vector<size_t>{2 * (2 + 2)}) << "the locked C can't be played";

    finder.FindSolutions(match.board, [&](auto solutions) { first.push_back(solutions.size()); }, match.hand);
    finder.KillSolver();
    match.world.Run(0.1);
    EXPECT_EQ(first.size(), 2u) << "a search that was stopped must call back, too";
}
