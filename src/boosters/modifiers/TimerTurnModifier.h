#pragma once

#include "match/tiles/BoosterModifier.h"

class TimeModifierDisplay;
class TurnTimer;

// Makes a later turn longer, or shorter by a negative number of seconds.
class TimerTurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(int turnIndex, TurnTimer& timer, int seconds);
    void AddTime(int seconds);
    int GetTime() const { return m_time; }
    // On the panel of the player whose turn it is, until the time goes into the clock.
    void ShowInTimeMofifierDisplay(TimeModifierDisplay& display);

private:
    void Act() override;
    void ShowTime();

    Ref<TurnTimer> m_timer;
    Ref<TimeModifierDisplay> m_timeModifierDisplay;
    int m_time = 0;
    PUBLISH(TimerTurnModifier, BoosterModifier)
};
