/*
 * Handles the turn of the player on this device, from checking tiles while they are laid to
 * submitting the word. Between `SetTurnStart` and `SetTurnEnd` it listens to the board, and caches
 * the score and validity of the pending tiles for the getters. `SubmitWord` checks the board
 * afresh instead of using that cache, then either passes the move to `GameFlow` or explains the
 * refusal. A submitted word is locked and scored only later, when `GameFlow` ends the turn and
 * calls `LockInSubmission`.
 */
#include "match/players/LocalGamePlayer.h"

#include "match/board/GameBoard.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "match/players/PlayerInfoDisplay.h"
#include "match/players/SubmitButton.h"
#include "match/popups/FeedbackMessage.h"
#include "match/tiles/ActiveLetterTile.h"
#include "match/tiles/TileBag.h"
#include "platform/log/Debug.h"
#include "platform/sound/Audio.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

REGISTER_COMPONENT(LocalGamePlayer)

void LocalGamePlayer::SetUpPlayer()
{
    m_user = UserMethods::Player();
    if (!m_user) m_user = std::make_shared<TarnwickUser>(); // the player has never logged in, but can play against bots
}

void LocalGamePlayer::DrawInitialHand()
{
    Audio::Post("DRAW_NEW_TILES_TO_HAND");
    GamePlayer::DrawInitialHand(!CommonHelper::IsTutorial()); // the tutorial's script shows the tiles
}

void LocalGamePlayer::SetTurnStart(int turn)
{
    UpdateDraggability();
    GameFlow::Instance()->GetGameBoard().OnBoardChanged.Add(this, &LocalGamePlayer::UpdatePendingScore);
    // Clears what the previous turn left in the cache, since nothing is recalculated until the
    // board changes.
    m_pendingScore = 0;
    m_validWord = false;
    GamePlayer::SetTurnStart(turn);
}

Sequence LocalGamePlayer::LockInSubmission()
{
    co_await GamePlayer::LockInSubmission();
    OnSubmitWord(); // not when the word is submitted, but once it was shown
}

void LocalGamePlayer::SetTurnEnd(int turn)
{
    UpdateDraggability();
    // A device that joins a running match can end a turn that it never started; no listener was
    // added for that turn.
    GameFlow::Instance()->GetGameBoard().OnBoardChanged.Remove(this, &LocalGamePlayer::UpdatePendingScore);
    Audio::Post("DRAW_NEW_TILES_TO_HAND");
    GamePlayer::SetTurnEnd(turn);
}

// Lets the player drag all tiles that aren't locked on the board. That includes the tiles in the hand during the
// opponent's turn: `SetTurn` ignores its argument.
void LocalGamePlayer::UpdateDraggability()
{
    const bool isTurn = GameFlow::Instance()->IsLocalPlayersTurn();
    GameFlow::Instance()->GetTileBag().ForEachActiveTile([&](ActiveLetterTile& tile) {
        // The bag goes through the tiles of both players, so the opponent's have to be left out.
        if (&tile.GetOwner() == this) tile.SetTurn(isTurn);
    });
}

void LocalGamePlayer::UpdatePendingScore()
{
    const MoveResult placement = GameFlow::Instance()->GetGameBoard().VerifyAndScoreCurrentPlacement();
    m_validWord = IsAccepted(placement);
    // A valid word that the tutorial doesn't accept counts 0 as well, like an invalid one.
    m_pendingScore = m_validWord ? placement.GetScore() : 0;
    if (GetPlayerInfoDisplay()) GetPlayerInfoDisplay()->UpdatePendingScore();
}

bool LocalGamePlayer::IsAccepted(const MoveResult& placement) const
{
    return placement.IsValid() && (!IsInTutorial() || GameFlow::Instance()->GetGameBoard().VerifyTilesPlacedOnGhost(
                                                          placement.GetPlayedPositions()));
}

bool LocalGamePlayer::IsInTutorial() const
{
    return GameFlow::Instance()->IsGameAgainstAI() && CommonHelper::IsTutorial();
}

void LocalGamePlayer::SubmitWord()
{
    GameFlow& match = *GameFlow::Instance();
    SubmitButton& button = *match.GetSubmitButton();
    // Together with the deactivation below, this keeps a second click from submitting again.
    // `TriedSubmitInvalidWord` activates the button once more, so that the player can correct the
    // word.
    if (!button.IsInteractable()) return;
    OnSubmitButtonClicked();
    button.SetInteractive(false);

    const MoveResult placement = match.GetGameBoard().VerifyAndScoreCurrentPlacement();
    if (!IsAccepted(placement)) {
        if (placement.IsValid()) Debug::LogWarning("Did not place tiles on ghost tell user what to do");
        return TriedSubmitInvalidWord(placement);
    }
    // A pointer to the local `placement` is enough: `SubmitLocalPlayer` copies the move for the
    // analytics and otherwise uses it only before returning. If boosters still have to act, the
    // move isn't passed on, and the board is scored again after them.
    match.SubmitLocalPlayer(GetUserId(), /*timeRanOut=*/false, &placement);
    // Only after the check, which compares the tiles with the ghosts. A refused word leaves them
    // in place for the next attempt.
    if (IsInTutorial()) match.GetGameBoard().DeleteGhosts();
}

void LocalGamePlayer::TriedSubmitInvalidWord(const MoveResult& placement)
{
    using Reason = AnalyticsManager::SubmitFailedReason;
    GameFlow& match = *GameFlow::Instance();
    GameBoard& board = match.GetGameBoard();
    match.GetSubmitButton()->SetInteractive(true);
    board.ShakePendingTiles();
    Audio::Post("WORD_SUBMIT_INVALID");

    const auto& played = placement.GetPlayedPositions();
    Reason reason = Reason::NoTiles;
    // Tiles that are laid properly can only have failed because of the word. The check of the
    // start squares below takes precedence over both reasons.
    if (!played.empty()) reason = board.VerifyPlacedTiles(played) ? Reason::IncorrectWord : Reason::NotInLine;
    const bool isFirstWord = board.FindAllTiles().empty(); // leaves out the pending tiles
    if (isFirstWord && !board.IsSquaresOnStartSquare(played)) {
        reason = Reason::NotOnStart;
        board.PingStartSquares();
        if (FeedbackMessage* feedback = FeedbackMessage::Instance())
            feedback->ShowFeedbackMessage("feedback.start_square", FeedbackMessage::FeedbackType::Error,
                                          FeedbackMessage::MessagePosition::Top);
    }

    // The turns to run still include the current one: with 20 turns and 18 to run, 20 - 18 + 1
    // gives turn 3.
    const GameState& state = match.GetGameState();
    // The current turn, counted from 1.
    const int turn = state.m_maxTurns - static_cast<int>(state.m_turnsToRun.size()) + 1;
    AnalyticsManager::TrackSubmitIncorrectWord(match.GetGameId(), turn, match.GetTurnTimer().GetTimeLeft(), reason);
}
