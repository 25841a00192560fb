/*
 * Plays the clip on waking and removes the object after the clip's length.
 */
#include "boosters/effects/AnimationEffect.h"

#include "platform/motion/ClipPlayer.h"

REGISTER_COMPONENT(AnimationEffect)

void AnimationEffect::OnWake()
{
    m_animation->Play();
    DestroyWithDelay(m_animation->GetClip()->length);
}
