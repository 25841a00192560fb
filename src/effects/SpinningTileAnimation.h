#pragma once

#include "platform/objects/Component.h"

class ClipPlayer;

// Turns a tile over, rests, and turns it again, as long as it is shown.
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
