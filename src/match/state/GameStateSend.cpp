#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/state/GameState.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/schema/match_generated.h"
#include "words/Points.h"

#include <algorithm>

void GameState::SendSubmitState(int64_t userId, const GameBoard& board, const MoveResult* moveResult) const
{
    const GameFlow& match = *GameFlow::Instance();
    TileBag& bag = match.GetTileBag();
    GameState next = PrepareNext(userId, GameActionProto::Submit);
    next.m_turnsToRun.assign(m_turnsToRun.begin() + 1, m_turnsToRun.end());
    next.m_boardLayout = board.GetBoardState();
    const Side submitter = next.GetSide(IsPlayer1(userId));

    if (moveResult) {
        board.LockInSubmissionSoft(*moveResult, next.m_boardLayout); // changes the layout, not the board
        submitter.score = Points::Sum(submitter.score, moveResult->GetScore());
        for (const Ref<BoardSquare>& square : moveResult->GetPlayedPositions())
            if (const ActiveLetterTile* played = square->GetCurrentTile())
                std::erase_if(submitter.hand, [&](const auto& tile) { return tile->m_id == played->GetTile()->m_id; });
    }

    // If the player has another turn, the hand is filled up in the state. On the screen the tiles are drawn once the
    // room has answered.
    int drawn = 0;
    if (next.m_turnsToRun.size() >= 2) { // the opponent's turn comes first
        const PlayerHand& hand = match.GetGamePlayerWithId(userId)->GetPlayerHand();
        drawn = std::clamp(hand.GetCurrentTargetHandSize() - static_cast<int>(submitter.hand.size()), 0,
                           bag.GetNumberOfTilesInBag());
        // The tiles stay in this device's bag.
        std::ranges::copy(bag.GetTheNextTilesSoft(userId, drawn), std::back_inserter(submitter.hand));
    }
    next.m_tileBagFromServer.assign(bag.GetTilesInBag().begin() + drawn, bag.GetTilesInBag().end());
    match.GetRoomConnection().UpdateState(GetGameStateId(), next);
}

void GameState::SendActivatedBoosterState(int64_t userId) const
{
    const GameFlow& match = *GameFlow::Instance();
    GameState next = PrepareNext(userId, GameActionProto::ActivatedBooster);
    next.m_turnsToRun = m_turnsToRun;
    next.m_boardLayout = match.GetGameBoard().GetBoardState();
    next.m_currentTurnWillEndAtTick += match.GetTurnTimer().GetFreezeDuration(); // a booster may have stopped the clock
    next.m_tileBagFromServer = match.GetTileBag().GetTilesInBag();
    match.GetRoomConnection().UpdateState(GetGameStateId(), next);
}

void GameState::SendPlayerResignedState()
{
    GameState next = ReadRoomState();
    const bool isPlayer1 = IsPlayer1LocalPlayer();
    for (GameState* state : {this, &next})
        (isPlayer1 ? state->m_player1Status : state->m_player2Status) = PlayerGameStatusProto::Resigned;
    GameFlow::Instance()->GetRoomConnection().UpdateState(GetGameStateId(), next);
}

// Returns the state in the room, from which every new state is made: this device may not change the clock, the seed and
// the players. If the room's state can't be read, returns a copy of this object.
GameState GameState::ReadRoomState() const
{
    try {
        return GameFlow::Instance()->GetRoomConnection().GetCurrentState(GetGameStateId(), *this);
    } catch (const std::exception& error) {
        Debug::LogException(error);
        return *this;
    }
}

GameState GameState::PrepareNext(int64_t sender, GameActionProto action) const
{
    const GameFlow& match = *GameFlow::Instance();
    GameState next = ReadRoomState();
    next.m_sender = sender;
    next.m_lastTileBagId = match.GetTileBag().GetTileBagLastId();
    next.m_action = action;
    next.m_player1TileBackId = m_player1TileBackId;
    next.m_player2TileBackId = m_player2TileBackId;
    for (const bool player1 : {true, false}) {
        const int64_t userId = player1 ? player1Id : player2Id;
        const GamePlayer& player = *match.GetGamePlayerWithId(userId);
        const Side side = next.GetSide(player1);
        side.score = player.GetScore();
        side.hand = match.GetTileBag().GetPlayableTilesForPlayer(userId);
        side.boosters = player.GetBoosterHand()->GetHandOfExecutableBoosters();
        side.executionOrder = player.GetBoosterHand()->GetBoosterExecutionOrder();
        side.handSize = player.GetPlayerHand().GetCurrentTargetHandSize();
    }
    return next;
}
