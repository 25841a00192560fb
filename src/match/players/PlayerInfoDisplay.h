#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <cstdint>

class AnimateDetailAlpha;
class GamePlayer;
class ProfileImage;
class Sprite;
class TextMesh;
class TimeModifierDisplay;
class Turn;

// A player's panel: portrait, score, and the points that the pending word would add. It is lit while the player has the
// turn.
class PlayerInfoDisplay : public Component {
public:
    // Lets the shown score count to the player's score.
    void UpdateScore();
    // Leaves these points out of the shown score until `delay` seconds have passed, and then adds them.
    void AddPointsLater(int32_t points, float delay);
    // Lets the shown score count to `score` in `increments` steps.
    Sequence IncrementScore(int32_t score, float duration, int increments);
    // Shows the score of the pending word. Does nothing on the opponent's panel.
    void UpdatePendingScore();
    void ShowProfilePicture();
    TimeModifierDisplay* GetTimeModifierDisplay() const { return m_timeModifierDisplay.Get(); }
    // Sets the colour of the score.
    void ColorArea(Color color);

protected:
    void OnStart() override;

private:
    void OnTurnBegin(const Turn& turn);
    void SetLit(bool isLit);

    Ref<TextMesh> m_scoreText;
    Ref<TextMesh> m_scorePendingText;
    Ref<AnimateDetailAlpha> m_scorePendingAlpha;
    Ref<ProfileImage> m_profileImage;
    bool m_localPlayer = false;
    Ref<SceneObject> m_scoreIncEffect;
    Color m_dimColor = Color::Hex(0xC2DDFF);
    Ref<Sprite> m_emoteIcon; // may be missing
    Ref<TimeModifierDisplay> m_timeModifierDisplay;
    Ref<SceneObject> m_litPanel;

    Ref<GamePlayer> m_player;
    int m_latestCount = 0;       // how often `IncrementScore` was called; each call ends the earlier ones
    int32_t m_targetScore = 0;   // the score to which the panel counts
    int32_t m_delayedPoints = 0; // points that `AddPointsLater` still leaves out
    PUBLISH(PlayerInfoDisplay, Component, m_scoreText, m_scorePendingText, m_scorePendingAlpha, m_profileImage,
            m_localPlayer, m_scoreIncEffect, m_dimColor, m_emoteIcon, m_timeModifierDisplay, m_litPanel)
};
