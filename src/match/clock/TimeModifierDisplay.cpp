/*
 * Counts a signed number of seconds in steps on a text beside an icon. Both sequences go through
 * `SetShownTime`, which records the number in `m_currentTime`, so a later count starts from where
 * the last one stopped. `DrawTime` ends in `Hide`, which sets that number back to 0 for the next
 * `ShowTime`.
 */
#include "match/clock/TimeModifierDisplay.h"

#include "match/clock/TimeTrail.h"
#include "match/clock/TimerMesh.h"
#include "match/clock/TurnTimer.h"
#include "match/flow/GameFlow.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/motion/Tweens.h"
#include "platform/objects/SceneObject.h"

#include <glm/geometric.hpp>

#include <string>

REGISTER_COMPONENT(TimeModifierDisplay)

namespace {

constexpr float FadeTime = 0.4f;
constexpr float TrailSpeed = 2000; // units a second

} // namespace

const Transform& TimeModifierDisplay::GetIconTransform() const { return m_iconSprite->GetTransform(); }

Sequence TimeModifierDisplay::ShowTime(float delay, float duration, int newTime, int increments)
{
    co_await Seconds(delay);
    if (!m_visible) {
        m_visible = true;
        AlphaTo(*m_iconSprite, 1, FadeTime);
        ScaleTo(m_timeText->GetTransform(), 1, FadeTime);
    }
    // Kept apart because `SetShownTime` overwrites `m_currentTime` in the loop.
    const int start = m_currentTime;
    const float stepTime = duration / static_cast<float>(increments);
    for (int i = 1; i <= increments; ++i) {
        // Multiplies before it divides, so that the last step lands exactly on `newTime`: from 0
        // to 10 in 3 steps shows 3, 6, 10.
        SetShownTime(start + (newTime - start) * i / increments, stepTime);
        co_await Seconds(stepTime);
    }
}

// Counts down to 0, with a trail from the clock for each step.
Sequence TimeModifierDisplay::DrawTime(float delay, float duration, int increments)
{
    co_await Seconds(delay);
    const int start = m_currentTime;
    const float stepTime = duration / static_cast<float>(increments);
    const Vector3 clock = GameFlow::Instance()->GetTurnTimer().GetTimerMesh().GetTimerPosition();
    // The distance within this panel decides on the time of flight, not the distance from the clock.
    const float flight = glm::distance(GetTransform().GetPosition(), GetIconTransform().GetPosition()) / TrailSpeed;
    for (int left = increments - 1; left >= 0; --left) {
        auto& trail = *SceneObject::Instantiate(m_timeTrail->GetObject(), clock).GetComponent<TimeTrail>();
        // `SetupTrail` reads the trail's position, so the trail must already be at the clock.
        trail.SetupTrail(GetIconTransform(), flight);
        trail.StartTrail();
        // The number changes only when the trail has landed.
        co_await Seconds(flight);
        SetShownTime(start * left / increments, stepTime);
        co_await Seconds(stepTime);
    }
    // Leaves the 0 readable for a moment before it fades.
    co_await Seconds(duration / 2);
    Hide();
}

void TimeModifierDisplay::Hide()
{
    AlphaTo(*m_iconSprite, 0, FadeTime);
    ScaleTo(m_timeText->GetTransform(), 0, FadeTime);
    m_currentTime = 0;
    m_visible = false;
}

void TimeModifierDisplay::SetShownTime(int newTime, float duration)
{
    m_currentTime = newTime;
    // A negative number brings its own sign, and 0 has none.
    m_timeText->SetText((m_currentTime > 0 ? "+" : "") + std::to_string(m_currentTime));
    PunchScale(m_timeText->GetTransform(), Vector3(0.1f), duration / 2);
}
