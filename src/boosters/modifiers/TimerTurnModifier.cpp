#include "boosters/modifiers/TimerTurnModifier.h"

#include "match/TurnTimer.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(TimerTurnModifier)

namespace {

constexpr int MostSecondsTaken = 65; // some of the turn is always left

} // namespace

void TimerTurnModifier::SetupTurnModifier(int turnIndex, TurnTimer& timer, int seconds)
{
    m_timer = timer;
    AddTime(seconds);
    WaitForTurn(turnIndex);
}

void TimerTurnModifier::AddTime(int seconds) { m_time = std::max(m_time + seconds, -MostSecondsTaken); }

void TimerTurnModifier::Act()
{
    if (m_timer) m_timer->RemoveTimeWithDelay(static_cast<float>(m_time), 1);
    SceneObject::Destroy(*this);
}
