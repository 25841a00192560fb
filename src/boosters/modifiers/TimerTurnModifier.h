#pragma once

#include "boosters/modifiers/BoosterModifier.h"

class TurnTimer;

// Makes a later turn longer, or shorter by a negative number of seconds.
class TimerTurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(int turnIndex, TurnTimer& timer, int seconds);
    void AddTime(int seconds);
    int GetTime() const { return m_time; }

private:
    void Act() override;

    Ref<TurnTimer> m_timer;
    int m_time = 0;
    PUBLISH(TimerTurnModifier, BoosterModifier)
};
