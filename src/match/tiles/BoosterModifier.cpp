#include "match/tiles/BoosterModifier.h"

#include "match/flow/GameFlow.h"

REGISTER_COMPONENT(BoosterModifier)

void BoosterModifier::WaitForTurn(int turnIndex)
{
    m_turnToUnlock = turnIndex;
    GameFlow::Instance()->OnTurnBegin.Add(this, &BoosterModifier::OnTurnBegin);
}

void BoosterModifier::OnTurnBegin(const Turn& turn)
{
    if (turn.m_index != m_turnToUnlock) return;
    GameFlow::Instance()->OnTurnBegin.Remove(this, &BoosterModifier::OnTurnBegin);
    Act();
}
