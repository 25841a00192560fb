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

// A player's panel: portrait, score, and what the word laid out would add. It is lit while the player has the turn.
class PlayerInfoDisplay : public Component {
public:
    // Counts the score up, or down, to the player's.
    void UpdateScore();
    // Leaves these points out of the shown score until `delay` seconds have passed, then counts them up.
    void AddPointsLater(int32_t points, float delay);
    Sequence IncrementScore(int32_t score, float duration, int increments);
    // Of the word laid out; the opponent's panel has none.
    void UpdatePendingScore();
    void ShowProfilePicture();
    TimeModifierDisplay* GetTimeModifierDisplay() const { return m_timeModifierDisplay.Get(); }
    void ColorArea(Color color);

protected:
    void OnStart() override;

private:
    void OnTurnBegin(const Turn& turn);
    void Light(bool lit);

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
    int m_counts = 0;           // number of counts begun: only the latest one writes the score
    int32_t m_countsTo = 0;     // the score at which it ends
    int32_t m_pointsToCome = 0; // are part of the player's score, but not seen yet
    PUBLISH(PlayerInfoDisplay, Component, m_scoreText, m_scorePendingText, m_scorePendingAlpha, m_profileImage,
            m_localPlayer, m_scoreIncEffect, m_dimColor, m_emoteIcon, m_timeModifierDisplay, m_litPanel)
};
