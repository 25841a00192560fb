#include "ui/activators/AnimationActivatorMulti.h"

#include "platform/motion/ClipPlayer.h"

REGISTER_COMPONENT(AnimationActivatorMulti)

Sequence AnimationActivatorMulti::Play(ActivatorCallback callback)
{
    if (m_boolValue) HoldFirstFrames(); // a show, not a hide
    for (size_t i = 0; i < m_animation.size(); ++i)
        StartSequence(PlayOne(i, callback));
    co_return;
}

Sequence AnimationActivatorMulti::PlayOne(size_t index, ActivatorCallback callback)
{
    const float ownDelay = index < m_defaultDelay.size() ? m_defaultDelay[index] : 0;
    co_await Seconds(m_delay < 0 ? ownDelay : m_delay); // negative: the caller has given no delay
    PostSound();
    ClipPlayer& animation = *m_animation[index];
    animation.SetSpeed(CurrentClip(index), m_randomAnimSpeed.Pick());
    animation.Play(CurrentClip(index));
    StartSequence(WaitForEnd(std::move(callback))); // so the callback is called once for each clip
    PlayIdleNext(index);
    m_active = m_boolValue; // from now on, the object counts as shown or as hidden
    EnableCollidersOnlyIfShown();
}
