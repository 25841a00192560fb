/*
 * Compares the opponent's status in the room with what is shown, on every update, and switches the
 * indicator only when the two differ.
 */
#include "matchscreen/widgets/OpponentConnectionIndicator.h"

#include "match/flow/GameFlow.h"
#include "match/players/GamePlayer.h"
#include "realtime/room/IRoomHandler.h"
#include "ui/activators/SceneObjectExtensions.h"

REGISTER_COMPONENT(OpponentConnectionIndicator)

using OstrelRTP::ConnectionStatus;

void OpponentConnectionIndicator::OnStart()
{
    m_opponentId = std::to_string(GameFlow::Instance()->GetOpponentPlayer().GetUserId());
}

void OpponentConnectionIndicator::OnUpdate()
{
    const auto opponent = GameFlow::Instance()->GetRoomConnection().GetPlayerStatus(m_opponentId);
    // Without a status, the indicator stays as it is.
    if (!opponent) return;
    // `m_visible` keeps the activation from starting anew on each update while the status lasts.
    if (opponent->status == ConnectionStatus::Disconnected && !m_visible) Show(true);
    if (opponent->status == ConnectionStatus::Connected && m_visible) Show(false);
}

void OpponentConnectionIndicator::Show(bool visible)
{
    m_visible = visible;
    SceneObjectExtensions::CustomActivate(*m_opponentIndicator, visible);
}
