/*
 * Plays a list of clips for a show or a hide: waits for the delay, posts the sound, starts the
 * clips, then passes the callback to `WaitForEnd`.
 */
#include "ui/toolbox/ChainAnimationActivator.h"

#include "platform/motion/ClipPlayer.h"

REGISTER_COMPONENT(ChainAnimationActivator)

Sequence ChainAnimationActivator::Play(ActivatorCallback callback)
{
    if (m_delay > 0) {
        if (m_boolValue) HoldFirstFrames(); // a show, not a hide
        co_await Seconds(m_delay);
    }
    PostSound();
    for (size_t i = 0; i < m_animation.size(); ++i) {
        m_animation[i]->SetSpeed(CurrentClip(i), m_randomAnimSpeed.Pick());
        m_animation[i]->Play(CurrentClip(i), m_crossfadeTime);
        // With 0.2 seconds, three clips start at 0, 0.2 and 0.4, and `WaitForEnd` at 0.6.
        if (m_crossfadeTime > 0) co_await Seconds(m_crossfadeTime);
    }
    StartSequence(WaitForEnd(std::move(callback)));
    for (size_t i = 0; i < m_animation.size(); ++i)
        PlayIdleNext(i);
    m_active = m_boolValue;
    EnableCollidersOnlyIfShown();
}
