/*
 * Repeats a clip with a pause after each round, until disabling the component stops the sequence.
 */
#include "effects/SpinningTileAnimation.h"

#include "platform/motion/ClipPlayer.h"

REGISTER_COMPONENT(SpinningTileAnimation)

Sequence SpinningTileAnimation::Spin()
{
    while (true) {
        co_await m_animation->Play();
        co_await Seconds(m_delayBetweenSpins);
    }
}
