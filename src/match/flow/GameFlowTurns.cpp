#include "match/board/BoardSquare.h"
#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/BoosterHand.h"
#include "match/players/GamePlayer.h"
#include "match/tiles/ActiveLetterTile.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "words/Points.h"

#include <algorithm>

namespace {

constexpr float PauseBeforeTurn = 2;
constexpr float PauseAfterWord = 1;

} // namespace

Sequence GameFlow::StartTurn(GameState state)
{
    if (state.m_turnsToRun.empty() || m_gameOver) co_return;
    m_currentTurn = state.m_turnsToRun.front();
    m_gameBoard->SetScoreModifier(1); // a booster may have changed it in the previous turn
    OnTurnWillBegin(*m_currentTurn);
    co_await Seconds(PauseBeforeTurn);
    if (m_gameOver) co_return;
    m_currentTurn->GetPlayer()->SetTurnStart(m_currentTurn->m_index);
    m_turnTimer->EnableCountdown(m_defaultTurnLength);
    OnTurnBegin(*m_currentTurn);
}

bool GameFlow::HasBegun(int32_t turnIndex) const
{
    return m_currentTurn && m_currentTurn->m_index == turnIndex && !m_isChangingTurns;
}

// `m_gameState` is the room's latest state. It may be ahead of the turn that this device shows.
bool GameFlow::IsTurnOpenInRoom() const
{
    return m_currentTurn && m_currentTurn->m_index == m_gameState.m_currentTurnIndex && !m_gameOver;
}

// Submits the turn of the player on this device, or of the bot that this device plays.
void GameFlow::SubmitLocalPlayer(int64_t userId, bool timeRanOut, const MoveResult* moveResult)
{
    if (!m_currentTurn || m_currentTurn->m_playerId != userId || m_currentTurn->GetPlayer()->IsTurnFinished()) return;
    if (!IsTurnOpenInRoom()) return; // the room has ended the turn, and this device is about to show that
    CloseTurn();
    // For the analytics, which get a report once the room has ended the turn.
    m_timeRanOutTracking = timeRanOut;
    m_timeRanOutMoveTracking.reset();
    if (moveResult) m_timeRanOutMoveTracking = *moveResult;
    if (m_boosterExecutor->HaveBoostersActed())
        Submit(moveResult);
    else
        StartSequence(SubmitAfterBoosters(*m_currentTurn));
}

// Lets the player play no more tiles or cards, and stops the clock.
void GameFlow::CloseTurn()
{
    if (m_currentTurn) m_currentTurn->GetPlayer()->FinishTurn();
    m_turnTimer->DisableCountdown();
}

// Waits until the cards that were played in time have acted. They may have changed the word on the board, which is
// therefore checked anew.
Sequence GameFlow::SubmitAfterBoosters(Turn turn)
{
    co_await m_boosterExecutor->CancelAllChoices();
    if (m_currentTurn->m_index == turn.m_index && IsTurnOpenInRoom()) Submit(/*moveResult=*/nullptr);
}

// Without a `moveResult`, submits the word that the pending tiles form now, if there is one.
void GameFlow::Submit(const MoveResult* moveResult)
{
    std::optional<MoveResult> pendingMove;
    if (!moveResult) {
        pendingMove = m_gameBoard->VerifyAndScoreCurrentPlacement();
        if (pendingMove->IsValid()) moveResult = &*pendingMove;
    }
    UpdateOnlineActivity();
    m_gameState.SendSubmitState(m_currentTurn->m_playerId, *m_gameBoard, moveResult);
    if (!moveResult) return;
    for (const Ref<BoardSquare>& square : moveResult->GetPlayedPositions())
        if (ActiveLetterTile* tile = square->GetCurrentTile()) tile->SetDraggable(false);
    if (IsLocalPlayersTurn()) RememberWord(*moveResult);
}

// Shows friends in which turn the player's match is.
void GameFlow::UpdateOnlineActivity() const
{
    using Activity = OnlineApplicationActivity;
    // Index of the next turn. The activities of the single turns follow one another in the enumeration.
    const int next = m_gameState.m_maxTurns - static_cast<int>(m_gameState.m_turnsToRun.size()) + 1;
    if (next >= m_gameState.m_maxTurns) return;
    const bool isTournament = OstrelRTP::RtpHost::IsTournamentMatch();
    const Activity first = isTournament ? Activity::PlayingTournamentTurn1 : Activity::PlayingTurn1;
    const Activity last = isTournament ? Activity::PlayingTournamentTurn10 : Activity::PlayingTurn10;
    const int activity = std::min(static_cast<int>(first) + next, static_cast<int>(last));
    // The next request tells the backend.
    UserMethods::UpdatePlayerApplicationActivity(static_cast<Activity>(activity), /*send=*/false);
}

// Adds the word to the player's statistics.
void GameFlow::RememberWord(const MoveResult& move) const
{
    if (move.GetPrimaryWordPositions().empty()) return;
    std::vector<int32_t> tileScores;
    for (const Ref<BoardSquare>& square : move.GetPrimaryWordPositions())
        if (const ActiveLetterTile* tile = square->GetCurrentTile()) tileScores.push_back(tile->GetScore());
    UserMethods::PlayerState().UpdatePlayedWord(move.GetWord(), move.GetScore(),
                                                static_cast<int32_t>(move.GetPlayedPositions().size()), tileScores);
}

Sequence GameFlow::EndTurn(Turn turn)
{
    GamePlayer& player = *turn.GetPlayer();
    co_await player.LockInSubmission();
    co_await Seconds(PauseAfterWord);
    if (m_gameOver) co_return; // a player has given up, and the result covers the board
    m_gameBoard->ReturnTilesToHand();
    OnTurnWillEnd(turn); // boosters may act upon this event
    co_await FinishBoosters();
    player.SetTurnEnd(turn.m_index); // draws new tiles, unless this was the player's last turn
    OnTurnEnd(turn);
}

// Ends a turn that the room ended more than one turn ago. The state from the end of that turn is lost, so the move is
// put together from the player's tiles and score in the present state.
Sequence GameFlow::EndMissedTurn(Turn turn, GameState state)
{
    GamePlayer& player = *turn.GetPlayer();
    VerifyBoosterState(state, player); // plays the cards that this device has missed
    co_await FinishBoosters();
    VerifyPlacedTiles(state); // lays the tiles that this device has missed, but doesn't lock them

    std::vector<Ref<BoardSquare>> played = m_gameBoard->FindPlayedSquares();
    std::erase_if(played, [&](const auto& square) { return &square->GetCurrentTile()->GetOwner() != &player; });
    const int32_t newScore = state.IsPlayer1(turn.m_playerId) ? state.m_player1Score : state.m_player2Score;
    MoveResult move(player.IsLocalPlayer(), /*isValid=*/true, Points::Difference(newScore, player.GetScore()));
    move.SetPlayedPositions(std::move(played));
    m_gameBoard->LockInSubmission(move);
    player.SetScore(newScore);
    co_await m_gameBoard->AnimatePlayedWord(move);
    m_gameBoard->ReturnTilesToHand();
    OnTurnWillEnd(turn);
    player.SetTurnEnd(turn.m_index); // draws new tiles, unless this was the player's last turn
    OnTurnEnd(turn);
}

Sequence GameFlow::FinishBoosters()
{
    // `CancelAllExecutingBoosters` cancels only the choices of the player. The boosters still run to their end.
    if (m_boosterExecutor->IsBoosterExecuting()) co_await m_boosterExecutor->CancelAllExecutingBoosters();
}
