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
    // Undoes the card's change, after the room has refused the card.
    void RemoveChangeBy(const ExecutableBooster& card);
    // The sum of all changes, in seconds.
    int GetTime() const;
    // Shows the sum in `display`, until the turn begins and the clock changes. The display belongs to the player whose
    // turn will be changed.
    void ShowInTimeMofifierDisplay(TimeModifierDisplay& display);

private:
    void Act() override;
    void ShowTime();

    Ref<TurnTimer> m_timer;
    Ref<TimeModifierDisplay> m_timeModifierDisplay;
    std::vector<std::pair<std::shared_ptr<const ExecutableBooster>, int>> m_changes; // a card, and its seconds
    PUBLISH(TimerTurnModifier, BoosterModifier)
};
