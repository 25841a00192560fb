/*
 * Binds a card to its shared record and its player; `IsLocalPlayer` dereferences that player, so
 * `SetUp` comes first.
 */
#include "boosters/BoosterCard.h"

#include "matchscreen/flow/GamePlayer.h"

void BoosterCard::SetUp(std::shared_ptr<ExecutableBooster> record, GamePlayer& player)
{
    m_executableBooster = std::move(record);
    m_player = player;
}

bool BoosterCard::IsLocalPlayer() const { return m_player->IsLocalPlayer(); }
