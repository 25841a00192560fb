#pragma once

#include "platform/objects/Component.h"

class ClipPlayer;

// Flips a tile over again and again while it is visible, with a pause in between.
class SpinningTileAnimation : public Component {
protected:
    void OnEnable() override { StartSequence(Spin()); }
    void OnDisable() override { StopAllSequences(); }

private:
    Sequence Spin();

    Ref<ClipPlayer> m_animation;
    float m_delayBetweenSpins = 1;
    PUBLISH(SpinningTileAnimation, Component, m_animation, m_delayBetweenSpins)
};
