/*
 * Takes a player through the parts of a turn that change the score and the hand.
 * `GameFlow::EndTurn` first awaits `LockInSubmission`, which scores the pending word, then has the
 * board return the pending tiles, and only then calls `SetTurnEnd`, so that the refill counts the
 * returned tiles.
 */
#include "match/players/GamePlayer.h"

#include "match/board/GameBoard.h"
#include "match/flow/GameFlow.h"
#include "match/players/PlayerInfoDisplay.h"
#include "match/tiles/PlayerHand.h"
#include "match/tiles/TileBag.h"
#include "platform/sound/Audio.h"
#include "services/player/TarnwickUser.h"
#include "words/Points.h"

REGISTER_COMPONENT(GamePlayer)

int64_t GamePlayer::GetUserId() const { return m_user ? m_user->userId : 0; }

void GamePlayer::DrawInitialHand(bool animated)
{
    TileBag& bag = GameFlow::Instance()->GetTileBag();
    while (m_playerHand->GetNumberOfTilesInHand() < m_playerHand->GetCurrentTargetHandSize()) {
        ActiveLetterTile* tile = bag.InstantiateNextTile(*this);
        // Without a tile from the bag the hand stays smaller than its target size.
        if (!tile) return;
        m_playerHand->AddToHand(*tile, animated);
    }
}

Sequence GamePlayer::LockInSubmission()
{
    FinishTurn();
    GameBoard& board = GameFlow::Instance()->GetGameBoard();
    const MoveResult move = board.VerifyAndScoreCurrentPlacement();
    if (move.IsValid()) {
        board.LockInSubmission(move);
        // Counts before the animation, so the score is already right while the word is being
        // shown.
        m_score = Points::Sum(m_score, move.GetScore());
        OnWordLockedIn();
        co_await board.AnimatePlayedWord(move);
    }
}

void GamePlayer::OnWordLockedIn() { Audio::Post("WORD_SUBMIT_VALID"); }

void GamePlayer::SetTurnEnd(int turn)
{
    const GameFlow& match = *GameFlow::Instance();
    // With 20 turns, indices 18 and 19 draw nothing, while 17 still does.
    const bool wasLastTurn = turn >= match.GetNumberOfTurns() - 2; // each player has one of the last two
    if (wasLastTurn) return;
    TileBag& bag = match.GetTileBag();
    const int dragged = bag.GetNumberOfTilesDraggedFromHand(*m_playerHand); // these will return to the hand
    // With a target of 7, 4 tiles in the hand and 1 dragged, two are drawn.
    while (m_playerHand->GetNumberOfTilesInHand() + dragged < m_playerHand->GetCurrentTargetHandSize()) {
        ActiveLetterTile* tile = bag.InstantiateNextTile(*this);
        if (!tile) break;
        m_playerHand->AddToHand(*tile, /*initialDrawAnimation=*/true, /*updateLayout=*/false);
    }
    m_playerHand->UpdateLayout(); // once for all tiles
}

void GamePlayer::SetScoreUpdateLabel(int32_t score, float delay)
{
    // Must come before `SetScore`, which overwrites the old score.
    const int32_t added = Points::Difference(score, m_score);
    SetScore(score);
    if (!m_playerInfoDisplay) return;
    if (delay > 0)
        m_playerInfoDisplay->AddPointsLater(added, delay);
    else
        m_playerInfoDisplay->UpdateScore();
}
