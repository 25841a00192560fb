#pragma once

#include "platform/objects/Component.h"

class GamePlayer;
class TextMesh;

// A player's panel: the score, and what the word laid out would add.
class PlayerInfoDisplay : public Component {
public:
    void UpdateScore();
    // Counts up to the new score in so many steps.
    Sequence IncrementScore(int32_t score, float duration, int increments);
    void UpdatePendingScore();
    void ShowProfilePicture() {}

protected:
    void OnStart() override;

private:
    Ref<TextMesh> m_scoreText;
    Ref<TextMesh> m_scorePendingText;
    bool m_localPlayer = false;
    Ref<GamePlayer> m_player;
    PUBLISH(PlayerInfoDisplay, Component, m_scoreText, m_scorePendingText, m_localPlayer)
};
