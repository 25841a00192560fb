#pragma once

#include "platform/objects/Component.h"

class Sprite;
class TextMesh;
class TimeTrail;

// Shows beside a player's panel how many seconds boosters have added to the player's next turn, or taken from it. When
// that turn begins it counts down to 0, while trails fly in from the clock.
class TimeModifierDisplay : public Component {
public:
    // After the delay, counts to the new amount in `increments` steps, which take `duration` seconds together.
    Sequence ShowTime(float delay, float duration, int newTime, int increments);
    // After the delay, counts to 0 in `increments` steps, each with a trail that flies in from the clock, and then
    // hides.
    Sequence DrawTime(float delay, float duration, int increments);
    void Hide();

    const Transform& GetIconTransform() const;

private:
    void SetShownTime(int newTime, float duration);

    Ref<TextMesh> m_timeText;
    Ref<Sprite> m_iconSprite;
    Ref<Sprite> m_backgroundTint; // not used
    Ref<TimeTrail> m_timeTrail;   // a template

    bool m_visible = false;
    int m_currentTime = 0; // the seconds that are shown
    PUBLISH(TimeModifierDisplay, Component, m_timeText, m_iconSprite, m_backgroundTint, m_timeTrail)
};
