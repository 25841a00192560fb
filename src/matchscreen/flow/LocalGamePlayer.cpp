/*
 * Scores the current placement on the board and keeps the result for the getters until the next
 * update.
 */
#include "matchscreen/flow/LocalGamePlayer.h"

#include "match/GameBoard.h"
#include "matchscreen/flow/GameFlow.h"

void LocalGamePlayer::UpdatePendingScore()
{
    const MoveResult placement = GameFlow::Instance()->GetGameBoard().VerifyAndScoreCurrentPlacement();
    m_validWord = placement.IsValid();
    m_pendingScore = placement.GetScore();
}
