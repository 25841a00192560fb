#include "boosters/modifiers/TimerTurnModifier.h"

#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <cstdlib>

REGISTER_COMPONENT(TimerTurnModifier)

namespace {

constexpr int MostSecondsRemoved = 65; // no turn lasts longer than this

} // namespace

void TimerTurnModifier::SetupTurnModifier(int turnIndex, TurnTimer& timer)
{
    m_timer = timer;
    WaitForTurn(turnIndex);
}

void TimerTurnModifier::AddTime(std::shared_ptr<const ExecutableBooster> card, int seconds)
{
    m_changes.emplace_back(std::move(card), seconds);
    ShowTime();
}

void TimerTurnModifier::RemoveChangeBy(const ExecutableBooster& card)
{
    if (std::erase_if(m_changes, [&](const auto& change) { return change.first.get() == &card; }) == 0) return;
    if (!m_changes.empty()) return ShowTime();
    if (m_timeModifierDisplay) m_timeModifierDisplay->Hide();
    SceneObject::Destroy(*this);
}

int TimerTurnModifier::GetTime() const
{
    int time = 0;
    for (const auto& [card, seconds] : m_changes)
        time = std::max(time + seconds, -MostSecondsRemoved);
    return time;
}

void TimerTurnModifier::ShowInTimeMofifierDisplay(TimeModifierDisplay& display)
{
    m_timeModifierDisplay = display;
    ShowTime();
}

void TimerTurnModifier::ShowTime()
{
    constexpr int CountingSteps = 8;
    if (m_timeModifierDisplay)
        StartSequence(m_timeModifierDisplay->ShowTime(/*delay=*/0.8f, /*duration=*/1.6f, GetTime(), CountingSteps));
}

// Called when the turn begins whose length is changed, or at its end if this device has missed the beginning.
void TimerTurnModifier::Act()
{
    constexpr float Delay = 1;
    constexpr float SecondsPerTrail = 0.08f;
    const bool isMissed = GameFlow::Instance()->GetCurrentTurn()->m_index != GetTurn();
    // In spite of its name, `RemoveTimeWithDelay` adds a positive number of seconds.
    if (m_timer && !isMissed) m_timer->RemoveTimeWithDelay(static_cast<float>(GetTime()), Delay);
    if (m_timeModifierDisplay) {
        const int trails = std::abs(GetTime()) / 10 + 1; // trails of light from the clock to the panel
        m_timeModifierDisplay->StartSequence(
            m_timeModifierDisplay->DrawTime(Delay, static_cast<float>(trails) * SecondsPerTrail, trails));
    }
    SceneObject::Destroy(*this);
}
