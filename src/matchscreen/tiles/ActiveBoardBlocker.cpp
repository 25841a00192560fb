/*
 * Lets a blocker take itself off its square: the set-up stores a turn index and subscribes to the
 * start of turns, and the handler then waits for that index.
 */
#include "matchscreen/tiles/ActiveBoardBlocker.h"

#include "match/BoardSquare.h"
#include "matchscreen/flow/GameFlow.h"

void ActiveBoardBlocker::SetupTurnModifier(int removeOnTurn, BoardSquare& square)
{
    m_turnToUnlock = removeOnTurn;
    m_parentBoardSquare = square;
    GameFlow::Instance()->OnTurnBegin.Add(this, &ActiveBoardBlocker::OnTurnBegin);
}

void ActiveBoardBlocker::OnTurnBegin(const Turn& turn)
{
    // Only the exact index counts: with 7 stored, turns 6 and 8 change nothing.
    if (turn.m_index != m_turnToUnlock) return;
    // A booster may have put another blocker there meanwhile.
    if (m_parentBoardSquare && m_parentBoardSquare->GetCurrentBlocker() == this) m_parentBoardSquare->RemoveBlocker();
    GetObject().Destroy();
}
