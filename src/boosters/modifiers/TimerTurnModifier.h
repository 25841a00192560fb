#pragma once

#include "match/tiles/BoosterModifier.h"

#include <memory>
#include <utility>
#include <vector>

class ExecutableBooster;
class TimeModifierDisplay;
class TurnTimer;

// Makes a later turn longer, or shorter by a negative number of seconds.
class TimerTurnModifier : public BoosterModifier {
public:
    void SetupTurnModifier(int turnIndex, TurnTimer& timer);
    void AddTime(std::shared_ptr<const ExecutableBooster> card, int seconds);
    // Undoes what the card has changed, after the room has refused it.
    void TakeBack(const ExecutableBooster& card);
    int GetTime() const;
    // On the panel of the player whose turn it is, until the time goes into the clock.
    void ShowInTimeMofifierDisplay(TimeModifierDisplay& display);

private:
    void Act() override;
    void ShowTime();

    Ref<TurnTimer> m_timer;
    Ref<TimeModifierDisplay> m_timeModifierDisplay;
    std::vector<std::pair<std::shared_ptr<const ExecutableBooster>, int>> m_changes; // by card, in seconds
    PUBLISH(TimerTurnModifier, BoosterModifier)
};
