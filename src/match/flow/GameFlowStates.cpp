#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "realtime/room/IRoomHandler.h"
#include "realtime/schema/match_generated.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/MatchFigures.h"

namespace {

// Seconds before the result covers the board. The opponent's last word is new to the player, so it stays for longer.
constexpr float PauseAfterOwnLastTurn = 1.5f;
constexpr float PauseAfterOpponentsLastTurn = 3;

// Returns the turn whose end has led to the state.
Turn TurnBefore(const GameState& state)
{
    const int32_t index = state.m_currentTurnIndex - 1;
    return {index, index % 2 == 0 ? state.player1Id : state.player2Id};
}

} // namespace

void GameFlow::ReceivedState::FromBytes(std::span<const uint8_t> bytes)
{
    GameState::FromBytes(bytes);
    m_bytes.assign(bytes.begin(), bytes.end());
}

void GameFlow::OnGameStateUpdate(const ReceivedState& received)
{
    if (received.player1Id != m_gameState.player1Id || received.player2Id != m_gameState.player2Id ||
        received.m_maxTurns != m_gameState.m_maxTurns)
        return Debug::LogWarning("Ignoring the state of another match");
    if (received.IsAbandoned()) {
        m_gameState = received; // an `EndState` follows, which ends the match
        return;
    }
    if (received.m_currentTurnIndex < m_gameState.m_currentTurnIndex) return;
    const bool endsTurn =
        received.m_action == GameActionProto::Submit || received.m_action == GameActionProto::ServerSubmitTurn;
    const bool areTurnsOver = received.m_turnsToRun.empty();
    const bool isNewTurn = received.m_currentTurnIndex > m_gameState.m_currentTurnIndex;
    // The end of the last turn is never refused, since no later state would make up for it. If it is repeated,
    // `UpdateTurns` ignores it.
    const bool repeatsEndOfTurn = endsTurn && !isNewTurn && !areTurnsOver;
    const bool isCardAfterLastTurn = !endsTurn && areTurnsOver;
    if (repeatsEndOfTurn || isCardAfterLastTurn) return;
    m_gameState = received;
    if (endsTurn) StartSequence(UpdateTurns(received.m_bytes));
}

// Keeps the match as it is after both players have drawn their first tiles, for `CompleteFromDeal`.
void GameFlow::RememberDeal()
{
    GameState deal = m_gameState;
    deal.m_boardLayout = m_gameBoard->GetBoardState();
    deal.m_player1Hand = m_tileBag->GetPlayableTilesForPlayer(deal.player1Id);
    deal.m_player2Hand = m_tileBag->GetPlayableTilesForPlayer(deal.player2Id);
    deal.m_player1HandSize = GetGamePlayerWithId(deal.player1Id)->GetPlayerHand().GetCurrentTargetHandSize();
    deal.m_player2HandSize = GetGamePlayerWithId(deal.player2Id)->GetPlayerHand().GetCurrentTargetHandSize();
    deal.m_lastTileBagId = m_tileBag->GetTileBagLastId();
    deal.m_tileBagFromServer = m_tileBag->GetTilesInBag();
    m_deal = deal.ToBytes();
}

// Fills in the board, the hands and the bag of a state that has none: the room has ended a turn before any device has
// sent a state. The match is then as it was dealt, whatever this device has shown since.
void GameFlow::CompleteFromDeal(GameState& state) const
{
    GameState deal;
    deal.FromBytes(m_deal);
    state.m_boardLayout = std::move(deal.m_boardLayout);
    state.m_player1Hand = std::move(deal.m_player1Hand);
    state.m_player2Hand = std::move(deal.m_player2Hand);
    state.m_player1HandSize = deal.m_player1HandSize;
    state.m_player2HandSize = deal.m_player2HandSize;
    state.m_lastTileBagId = deal.m_lastTileBagId;
    state.m_tileBagFromServer = std::move(deal.m_tileBagFromServer);
    state.m_sender = TurnBefore(state).m_playerId;
}

void GameFlow::TrackSubmit(const GameState& state)
{
    if (!IsLocalPlayersTurn()) return;
    if (state.m_action == GameActionProto::ServerSubmitTurn) {
        m_timeRanOutTracking = true;
        m_timeRanOutMoveTracking.reset();
    }
    // `m_timeRanOutMoveTracking` is the move that the player submitted; it is empty if the time ran out.
    AnalyticsManager::TrackSubmitTurn(GetFigures(), m_timeRanOutMoveTracking ? &*m_timeRanOutMoveTracking : nullptr,
                                      m_currentTurn->m_index + 1, m_turnTimer->GetTimeLeft(), m_timeRanOutTracking);
}

Sequence GameFlow::UpdateTurns(std::vector<uint8_t> state)
{
    while (m_isChangingTurns)
        co_await NextFrame();
    GameState next;
    // Reads the state only now, after the earlier turns: `FromBytes` looks up the targets of boosters, which may not
    // have existed before.
    next.FromBytes(state);
    const bool isObsolete = m_gameOver || (m_currentTurn && next.m_currentTurnIndex <= m_currentTurn->m_index);
    if (!isObsolete) co_await ChangeTurns(std::move(next));
}

// The functions called `Verify…` correct what this device shows differently from the state. `VerifyBoosterState` also
// plays the cards that this device hasn't played yet.
Sequence GameFlow::ChangeTurns(GameState state)
{
    m_isChangingTurns = true;
    if (state.m_boardLayout.Width() == 0) CompleteFromDeal(state);
    TrackSubmit(state);
    const Turn turnToEnd = TurnBefore(state);
    const bool isJoining = !m_currentTurn; // the match went on before this device could show a turn
    if (isJoining) m_currentTurn = turnToEnd;
    CloseTurn();
    co_await FinishBoosters();
    if (turnToEnd.m_index != m_currentTurn->m_index) { // the room has ended more than one turn meanwhile
        co_await EndMissedTurn(*m_currentTurn, state);
        m_currentTurn = turnToEnd;
    }
    VerifyBoosterState(state);
    co_await FinishBoosters();

    // The turn ends with exactly those tiles on the board that the state has there.
    VerifyPlacedTiles(state);
    if (isJoining) LockPlacedTiles(state, MovesToLock::AllButLast);
    co_await EndTurn(*m_currentTurn);

    // Boosters may have acted at the end of the turn, so everything is corrected once more.
    VerifyBoosterState(state);
    co_await FinishBoosters();
    VerifyPlacedTiles(state);
    LockPlacedTiles(state, MovesToLock::All);
    VerifyBoardState(state);
    VerifyHandStates(state);
    VerifyScore(state);
    VerifyCards(state);
    VerifyTileBagCount(state);
    VerifyTileBag(state);
    m_gameBoard->VerifyTilePositionOnBoard();

    if (state.m_turnsToRun.empty()) {
        co_await Seconds(IsLocalPlayersTurn() ? PauseAfterOwnLastTurn : PauseAfterOpponentsLastTurn);
        GameOver();
    } else {
        co_await StartTurn(std::move(state));
    }
    m_isChangingTurns = false;
    PlayBoostersOfOpponent();
}

// Plays the cards that the opponent played while this device still showed the previous turn.
void GameFlow::PlayBoostersOfOpponent()
{
    const auto latest = m_roomHandler->GetCurrentState<GameState>(GameState::GetGameStateId());
    if (!latest || latest->m_action != GameActionProto::ActivatedBooster || IsLocalPlayersTurn() ||
        !HasBegun(latest->m_currentTurnIndex))
        return;
    VerifyBoosterState(*latest, *m_currentTurn->GetPlayer()); // also plays the cards that are new in the state
}
