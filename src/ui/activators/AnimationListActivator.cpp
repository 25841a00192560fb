/*
 * Runs one show or hide across several clip players. `Show` and `Hide` record the direction with
 * `Begin` and hand over to the subclass's `Play`, which decides when each player starts. The
 * protected helpers are the steps for it: they pick a player's clip by that direction, and
 * `WaitForEnd` finally closes the show or hide.
 */
#include "ui/activators/AnimationListActivator.h"

#include "platform/motion/ClipPlayer.h"
#include "platform/objects/SceneObject.h"

#include <algorithm>

REGISTER_COMPONENT(AnimationListActivator)

// In this file, `m_boolValue` is true for a show, and false for a hide.

namespace {

const std::shared_ptr<const Clip> NoClip;

} // namespace

void AnimationListActivator::Show(std::optional<float> delay, ActivatorCallback callback)
{
    if (m_animClipShow.empty()) return ShowAtOnce(callback);
    if (!GetObject().IsActive()) return SnapToShown(); // a parent is inactive: the object appears together with it
    // The default may be negative: `AnimationActivatorMulti` returns -1 to mean that no delay was
    // given, so a caller's explicit 0 still overrides the delays of the single clips.
    Begin(/*show=*/true, delay.value_or(GetDefaultDelay()));
    StartSequence(Play(std::move(callback)));
}

void AnimationListActivator::Hide(ActivatorCallback callback)
{
    if (m_animClipHide.empty()) {
        // `EndHide` deactivates the object only while this is false.
        m_boolValue = false;
        return EndHide(callback);
    }
    if (!GetObject().IsActive()) return GetObject().SetActive(false);   // else it would appear together with its parent
    if (m_animation.front()->IsPlaying(m_animClipHide.front())) return; // `callback` is never called then
    Begin(/*show=*/false, /*delay=*/0);
    StartSequence(Play(std::move(callback)));
}

void AnimationListActivator::SnapToShown()
{
    for (size_t i = 0; i < std::min(m_animation.size(), m_animClipShow.size()); ++i)
        if (m_animation[i] && m_animClipShow[i]) m_animation[i]->Sample(m_animClipShow[i], m_animClipShow[i]->length);
}

const std::shared_ptr<const Clip>& AnimationListActivator::CurrentClip(size_t index) const
{
    const Clips& clips = m_boolValue ? m_animClipShow : m_animClipHide;
    // With three players and two clips, index 2 gets the null clip.
    return index < clips.size() ? clips[index] : NoClip;
}

void AnimationListActivator::HoldFirstFrames()
{
    for (size_t i = 0; i < m_animation.size(); ++i) {
        // Speed 0 keeps the first frame in view until the clip is played again at its real speed.
        m_animation[i]->SetSpeed(CurrentClip(i), 0);
        m_animation[i]->Play(CurrentClip(i));
    }
}

void AnimationListActivator::PlayIdleNext(size_t index)
{
    if (m_boolValue && index < m_animClipIdle.size() && m_animClipIdle[index])
        m_animation[index]->PlayNext(m_animClipIdle[index], m_crossfadeTime);
}

Sequence AnimationListActivator::WaitForEnd(ActivatorCallback callback)
{
    // Asks only about the clips of the show or hide, so an idle clip queued behind them doesn't
    // prolong the wait.
    const auto isPlaying = [this] {
        for (size_t i = 0; i < m_animation.size(); ++i)
            if (m_animation[i] && m_animation[i]->IsPlaying(CurrentClip(i))) return true;
        return false;
    };
    while (isPlaying())
        co_await NextFrame();
    if (m_boolValue)
        EndShow(callback);
    else
        EndHide(callback);
}
