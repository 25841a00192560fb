/*
 * Builds a sequence as one tween, whose state lists the other tweens as steps with their start
 * times.
 */
#include "platform/motion/TweenSequence.h"

#include "platform/motion/TweenState.h"

#include <algorithm>

// The duration grows with each tween.
TweenSequence::TweenSequence(Component& owner) : Tween(TweenState::Start(&owner, /*duration=*/0)) {}

TweenSequence& TweenSequence::Append(const Tween& tween)
{
    // Read before `Insert` raises the duration: a later `Join` needs the time at which this tween
    // begins.
    m_lastAppended = m_state->duration;
    return Insert(m_lastAppended, tween);
}

TweenSequence& TweenSequence::AppendInterval(float seconds)
{
    m_lastAppended = m_state->duration;
    m_state->duration += seconds;
    return *this;
}

TweenSequence& TweenSequence::AppendCallback(std::function<void()> function)
{
    // This tween ends as soon as it begins.
    return Append(Tween(TweenState::Start(/*target=*/nullptr, /*duration=*/0)).OnComplete(std::move(function)));
}

TweenSequence& TweenSequence::Join(const Tween& tween) { return Insert(m_lastAppended, tween); }

TweenSequence& TweenSequence::Insert(double at, const Tween& tween)
{
    if (!tween.m_state) return *this;
    // The runner now drops this tween, and the sequence's `Advance` drives it instead.
    tween.m_state->isStep = true;
    m_state->steps.push_back({at, tween.m_state});
    // Delay and duration are read here, so set them before adding the tween: at 0.3, delay 0.1 and
    // duration 0.5 reach 0.9.
    m_state->duration = std::max(m_state->duration, at + tween.m_state->delay + tween.m_state->duration);
    return *this;
}
