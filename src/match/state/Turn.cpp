/*
 * Finds a turn's player by id on the first request and remembers it for later ones.
 */
#include "match/state/Turn.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"

GamePlayer* Turn::GetPlayer() const
{
    if (!m_player) m_player = GameFlow::Instance()->GetGamePlayerWithId(m_playerId);
    return m_player.Get();
}

void Turn::SetPlayer(GamePlayer* player) { m_player = player; }
