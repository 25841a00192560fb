#include "matchscreen/widgets/PlayerInfoDisplay.h"

#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"
#include "platform/drawing/TextMesh.h"

#include <string>

void PlayerInfoDisplay::OnStart()
{
    const GameFlow& match = *GameFlow::Instance();
    m_player = m_localPlayer ? match.GetLocalPlayer() : match.GetOpponentPlayer();
}

void PlayerInfoDisplay::UpdateScore()
{
    if (m_player) m_scoreText->SetText(std::to_string(m_player->GetScore()));
}

void PlayerInfoDisplay::UpdatePendingScore()
{
    if (m_player && m_localPlayer)
        m_scorePendingText->SetText(m_player->HasValidWord() ? "+" + std::to_string(m_player->GetPendingScore()) : "");
}
