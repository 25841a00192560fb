/*
 * Answers questions about a match from the side of the local player or the opponent. The state
 * itself is stored by player 1 and player 2, and `IsPlayer1LocalPlayer` does the translation that
 * the getters and `SetDataForBot` share. They therefore need a running `GameFlow` with a local
 * player, and `player1Id` must be set first.
 */
#include "match/state/GameState.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "match/state/ExecutableBooster.h"
#include "realtime/schema/match_generated.h"

#include <algorithm>
#include <array>

bool GameState::IsAbandoned() const
{
    using Status = PlayerGameStatusProto;
    // One player is enough, whichever side it is.
    return std::ranges::any_of(std::array{m_player1Status, m_player2Status},
                               [](Status status) { return status == Status::Resigned || status == Status::Left; });
}

// Only `player1Id` is compared: with any other id, the local player counts as player 2.
bool GameState::IsPlayer1LocalPlayer() const { return player1Id == GameFlow::Instance()->GetLocalPlayer().GetUserId(); }

PlayerGameStatusProto GameState::GetLocalPlayerStatus() const
{
    return IsPlayer1LocalPlayer() ? m_player1Status : m_player2Status;
}

PlayerGameStatusProto GameState::GetOpponentPlayerStatus() const
{
    return IsPlayer1LocalPlayer() ? m_player2Status : m_player1Status;
}

const std::vector<std::shared_ptr<ExecutableBooster>>& GameState::GetLocalPlayerBooster() const
{
    return IsPlayer1LocalPlayer() ? m_player1Boosters : m_player2Boosters;
}

const std::vector<std::shared_ptr<ExecutableBooster>>& GameState::GetOpponentPlayerBooster() const
{
    return IsPlayer1LocalPlayer() ? m_player2Boosters : m_player1Boosters;
}

int32_t GameState::GetLocalPlayerTileBackId() const
{
    return IsPlayer1LocalPlayer() ? m_player1TileBackId : m_player2TileBackId;
}

int32_t GameState::GetOpponentPlayerTileBackId() const
{
    return IsPlayer1LocalPlayer() ? m_player2TileBackId : m_player1TileBackId;
}

void GameState::SetDataForBot(int32_t tileBackId, std::vector<std::shared_ptr<ExecutableBooster>> boosters)
{
    // The bot takes the side that the local player doesn't have. If the local player is player 1,
    // the player 2 fields are replaced.
    const bool isBotPlayer2 = IsPlayer1LocalPlayer();
    (isBotPlayer2 ? m_player2TileBackId : m_player1TileBackId) = tileBackId;
    (isBotPlayer2 ? m_player2Boosters : m_player1Boosters) = std::move(boosters);
}

GameState::Side GameState::GetSide(bool player1)
{
    // The order must match the members of `Side`. They are references, so writing through the
    // result changes this state, and the result mustn't outlive it.
    if (player1) return {m_player1Score, m_player1Hand, m_player1Boosters, m_boosterExecutionOrder1, m_player1HandSize};
    return {m_player2Score, m_player2Hand, m_player2Boosters, m_boosterExecutionOrder2, m_player2HandSize};
}
