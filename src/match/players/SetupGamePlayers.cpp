/*
 * Chooses two of the player objects, puts them in turn order and switches off the rest. An active
 * life cycle handler means a match on a server, whose game state names the player who begins;
 * otherwise the settings of the selected AI or chance decide. Both ways leave their result in
 * `m_playersInOrder`, which `ActivateNeededPlayers` reads, so that call has to come after them.
 */
#include "match/players/SetupGamePlayers.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "platform/objects/Random.h"
#include "realtime/room/RoomServerInfoModel.h"
#include "realtime/states/RtpLifeCycleHandler.h"
#include "services/RtpHost.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/MatchStakes.h"
#include "services/player/UserMethods.h"

#include <utility>

REGISTER_COMPONENT(SetupGamePlayers)

std::array<Ref<GamePlayer>, 2> SetupGamePlayers::GetGamePlayersForGame()
{
    const auto* host = OstrelRTP::RtpHost::Instance();
    if (host && host->GetActiveLifeCycleHandler()) {
        SetGamePlayersForGame(*m_localPlayer);
    } else { // a match without a server
        MatchStakes::StakeTrophies();
        MatchStakes::Save();
        CreateLocalGameAgainstAI();
    }
    ActivateNeededPlayers();
    return m_playersInOrder;
}

void SetupGamePlayers::SetGamePlayersForGame(GamePlayer& localPlayer)
{
    // The opponent in a server's room can be a bot too, and then the same object plays as in a
    // local match.
    const bool isBot = OstrelRTP::RtpHost::Instance()->GetActiveLifeCycleHandler()->GetOpponentId() ==
                       OstrelRTP::RoomServerInfoModel::BotOpponentId;
    m_playersInOrder = {localPlayer, isBot ? m_aiPlayer : m_opponentPlayer};
    const auto player = UserMethods::Player(); // the one on this device; the state's player 1 begins
    // If the user isn't known, the local player goes second.
    if (!player || GameFlow::Instance()->GetGameState().player1Id != player->userId)
        std::swap(m_playersInOrder[0], m_playersInOrder[1]);
}

void SetupGamePlayers::CreateLocalGameAgainstAI()
{
    using StartOrder = AIBehaviour::StartOrder;
    StartOrder order = AIBehaviourManager::Instance()->GetSelectedAIBehaviour().GetStartOrder();
    // Settings that name neither side leave the order to chance.
    if (order != StartOrder::AIStarts && order != StartOrder::PlayerStarts)
        order = Random::Range(0, 2) == 0 ? StartOrder::AIStarts : StartOrder::PlayerStarts;
    m_playersInOrder = {m_localPlayer, m_aiPlayer};
    if (order == StartOrder::AIStarts) std::swap(m_playersInOrder[0], m_playersInOrder[1]);
}

void SetupGamePlayers::ActivateNeededPlayers()
{
    // The chosen two are in this list as well, so this loop has to run before the one that
    // activates them.
    for (const Ref<GamePlayer>& player : {m_localPlayer, m_localAiPLayer, m_opponentPlayer, m_aiPlayer})
        if (player) player->GetObject().SetActive(false);
    for (const Ref<GamePlayer>& player : m_playersInOrder)
        player->GetObject().SetActive(true);
}
