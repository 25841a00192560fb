#include "boosters/modifiers/TimerTurnModifier.h"

#include "match/clock/TimeModifierDisplay.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>
#include <cstdlib>

REGISTER_COMPONENT(TimerTurnModifier)

namespace {

constexpr int MostSecondsTaken = 65; // no turn has more

} // namespace

void TimerTurnModifier::SetupTurnModifier(int turnIndex, TurnTimer& timer, int seconds)
{
    m_timer = timer;
    AddTime(seconds);
    WaitForTurn(turnIndex);
}

void TimerTurnModifier::AddTime(int seconds)
{
    m_time = std::max(m_time + seconds, -MostSecondsTaken);
    ShowTime();
}

void TimerTurnModifier::ShowInTimeMofifierDisplay(TimeModifierDisplay& display)
{
    m_timeModifierDisplay = display;
    ShowTime();
}

void TimerTurnModifier::ShowTime()
{
    if (m_timeModifierDisplay) StartSequence(m_timeModifierDisplay->ShowTime(0.8f, 1.6f, m_time, 8));
}

void TimerTurnModifier::Act()
{
    const bool isMissed = GameFlow::Instance()->GetCurrentTurn()->m_index != GetTurn(); // with its clock
    if (m_timer && !isMissed) m_timer->RemoveTimeWithDelay(static_cast<float>(m_time), 1);
    if (m_timeModifierDisplay) {
        const int trails = std::abs(m_time) / 10 + 1;
        m_timeModifierDisplay->StartSequence(
            m_timeModifierDisplay->DrawTime(1, static_cast<float>(trails) * 0.08f, trails));
    }
    SceneObject::Destroy(*this);
}
