/*
 * Looks up a turn's player by id when first asked, then keeps the reference for later calls.
 */
#include "match/Turn.h"

#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"

GamePlayer* Turn::GetPlayer() const
{
    if (!m_player) m_player = GameFlow::Instance()->GetGamePlayerWithId(m_playerId);
    return m_player.Get();
}

void Turn::SetPlayer(GamePlayer* player) { m_player = player; }
