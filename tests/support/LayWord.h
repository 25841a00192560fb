#pragma once

#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/board/WordSolutionFinder.h"
#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"

#include <functional>
#include <utility>
#include <vector>

// Lays the tiles of the move on the board, without submitting them.
inline void Lay(GameFlow& flow, const FoundSolution& move)
{
    for (int i = 0; i < move.GetNumTilesToUse(); ++i) {
        const FoundSolution::MovePair& placed = move.GetMoveAtIndex(i);
        ActiveLetterTile& tile = *flow.GetTileBag().GetActiveTileWithId(placed.m_tileId);
        tile.RemoveFromHand();
        flow.GetGameBoard().GetSquare(placed.m_x, placed.m_y).SetContainedTile(&tile);
        flow.GetGameBoard().SendTilePlaced();
    }
}

// Lays the first move that the solver finds for the player whose turn it is, if there is any, and then calls `next`.
// The solver answers in a later frame.
inline void LayWord(GameFlow& flow, std::function<void()> next)
{
    WordSolutionFinder::Instance()->FindSolutions(
        flow.GetGameBoard(),
        [&flow, next = std::move(next)](const std::vector<FoundSolution>& moves) {
            if (!moves.empty()) Lay(flow, moves.front());
            next();
        },
        flow.GetCurrentTurn()->GetPlayer()->GetPlayerHand());
}
