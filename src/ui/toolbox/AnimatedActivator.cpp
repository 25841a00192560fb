#include "ui/toolbox/AnimatedActivator.h"

#include "platform/log/Debug.h"
#include "platform/motion/Animator.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(AnimatedActivator)

// In this file, `m_boolValue` is true for a show, and false for a hide.

void AnimatedActivator::OnEnable()
{
    if (!m_animator) m_animator = GetComponent<Animator>();
    CustomActivator::OnEnable();
}

void AnimatedActivator::Show(std::optional<float> delay, ActivatorCallback callback)
{
    if (!GetObject().IsActive()) return; // the caller has activated this object, but a parent is inactive
    Begin(/*show=*/true, delay.value_or(m_defaultDelay));
    m_animID = "Show";
    StartSequence(Play(std::move(callback)));
}

void AnimatedActivator::Hide(ActivatorCallback callback)
{
    if (!GetObject().IsActive()) return;
    Begin(/*show=*/false, /*delay=*/0);
    m_animID = "Show"; // the flag that `Play` sets to false
    StartSequence(Play(std::move(callback)));
}

Sequence AnimatedActivator::Play(ActivatorCallback callback)
{
    if (m_delay > 0) co_await Seconds(m_delay);
    PostSound();
    StartSequence(WaitForEnd(std::move(callback)));
    m_active = m_boolValue;
    EnableCollidersOnlyIfShown();
    m_animator->SetBool(m_animID, m_boolValue);
}

Sequence AnimatedActivator::WaitForEnd(ActivatorCallback callback)
{
    while (m_animator->GetTag() != (m_boolValue ? "Showing" : "Hidden"))
        co_await NextFrame();
    if (m_boolValue) {
        EndShow(callback);
    } else {
        Debug::Log("DEATVIVAYE false"); // misspelt on purpose: the log has this text for a hidden object
        EndHide(callback);
    }
}

void AnimatedActivator::SetTrigger(std::string_view id, float delay)
{
    m_animID = id;
    m_delay = delay;
    m_trigger.Stop();
    m_trigger = StartSequence(SetTriggerWithDelay());
}

Sequence AnimatedActivator::SetTriggerWithDelay()
{
    if (m_delay > 0) co_await Seconds(m_delay);
    m_animator->SetTrigger(m_animID);
}
