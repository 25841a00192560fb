/*
 * Holds back an action until its turn by listening to both turn events with one handler. The first
 * event whose turn index is high enough ends the waiting and calls `Act`.
 */
#include "match/tiles/BoosterModifier.h"

#include "match/flow/GameFlow.h"

REGISTER_COMPONENT(BoosterModifier)

void BoosterModifier::WaitForTurn(int turnIndex)
{
    m_turnToUnlock = turnIndex;
    GameFlow::Instance()->OnTurnBegin.Add(this, &BoosterModifier::OnTurn);
    GameFlow::Instance()->OnTurnWillEnd.Add(this, &BoosterModifier::OnTurn); // if this device misses the beginning
}

void BoosterModifier::OnTurn(const Turn& turn)
{
    if (turn.m_index < m_turnToUnlock) return;
    GameFlow::Instance()->OnTurnBegin.Remove(this, &BoosterModifier::OnTurn);
    // Both events are dropped before `Act`, so the action can't run twice and `Act` may destroy
    // this component.
    GameFlow::Instance()->OnTurnWillEnd.Remove(this, &BoosterModifier::OnTurn);
    Act();
}
