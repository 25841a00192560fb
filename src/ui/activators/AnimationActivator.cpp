#include "ui/activators/AnimationActivator.h"

#include "platform/motion/ClipPlayer.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(AnimationActivator)

// In this file, `m_boolValue` is true for a show, and false for a hide. `m_active` follows it when the animation
// starts, after the delay.

void AnimationActivator::OnEnable()
{
    FindAnimation();
    CustomActivator::OnEnable();
}

void AnimationActivator::FindAnimation()
{
    if (!m_animation) m_animation = GetComponent<ClipPlayer>();
}

void AnimationActivator::Show(std::optional<float> delay, ActivatorCallback callback)
{
    FindAnimation();
    if (!m_animClipShow) return ShowAtOnce(callback);
    if (!GetObject().IsActive()) return SnapToShown(); // a parent is inactive: the object appears together with it
    // A delay in the template replaces the caller's. Without either it is 0.
    Begin(/*show=*/true, m_defaultDelay > 0 ? m_defaultDelay : delay.value_or(m_defaultDelay));
    m_currentAnimationClip = m_animClipShow;
    StartSequence(Play(std::move(callback)));
}

void AnimationActivator::Hide(ActivatorCallback callback)
{
    FindAnimation();
    if (!m_animClipHide) {
        m_boolValue = false;
        return EndHide(callback);
    }
    if (!GetObject().IsActive()) return GetObject().SetActive(false); // else it would appear together with its parent
    if (m_animation->IsPlaying(m_animClipHide)) return;               // `callback` is never called then
    Begin(/*show=*/false, /*delay=*/0);
    m_currentAnimationClip = m_animClipHide;
    StartSequence(Play(std::move(callback)));
}

void AnimationActivator::SnapToShown()
{
    FindAnimation();
    if (m_animClipShow) m_animation->Sample(m_animClipShow, m_animClipShow->length);
}

Sequence AnimationActivator::Play(ActivatorCallback callback)
{
    if (m_delay > 0) {
        // Shows the clip's first frame during the delay.
        m_animation->SetSpeed(m_currentAnimationClip, 0);
        m_animation->Play(m_currentAnimationClip);
        co_await Seconds(m_delay);
    }
    m_animation->SetSpeed(m_currentAnimationClip, m_randomAnimSpeed.Pick());
    PostSound();
    const bool leavesIdle = !m_boolValue && m_animClipIdle;
    m_animation->Play(m_currentAnimationClip, leavesIdle ? m_crossfadeTime : 0);
    StartSequence(WaitForEnd(std::move(callback)));
    if (m_boolValue && m_animClipIdle) m_animation->PlayNext(m_animClipIdle, m_crossfadeTime);
    m_active = m_boolValue;
    if (!m_dontMessWithColliders) EnableCollidersOnlyIfShown();
}

Sequence AnimationActivator::WaitForEnd(ActivatorCallback callback)
{
    while (m_animation->IsPlaying(m_currentAnimationClip))
        co_await NextFrame();
    if (m_boolValue)
        EndShow(callback);
    else
        EndHide(callback);
}
