/*
 * Writes a player's score, and for the local player also the pending score, into the panel's
 * texts. `OnStart` picks the player; before that, the two update methods do nothing.
 */
#include "matchscreen/widgets/PlayerInfoDisplay.h"

#include "matchscreen/flow/GameFlow.h"
#include "matchscreen/flow/GamePlayer.h"
#include "platform/drawing/TextMesh.h"

#include <cstdlib>
#include <string>

REGISTER_COMPONENT(PlayerInfoDisplay)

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

Sequence PlayerInfoDisplay::IncrementScore(int32_t score, float duration, int increments)
{
    // Counting starts from the number on display, not from the player's score.
    const int32_t start = std::atoi(m_scoreText->GetText().c_str());
    for (int i = 1; i <= increments; ++i) {
        // The division drops the remainder: from 10 to 25 in 4 steps, this shows 13, 16, 19 and
        // 22.
        m_scoreText->SetText(std::to_string(start + (score - start) / increments * i));
        co_await Seconds(duration / static_cast<float>(increments));
    }
    // Makes up for the dropped remainder, and sets the score directly if `increments` is 0.
    m_scoreText->SetText(std::to_string(score));
}
