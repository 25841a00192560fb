#pragma once

#include "ui/activators/AnimationListActivator.h"

// Plays several clips at the same time, each after its own delay. When all have ended, the callback is called as many
// times as there are clips.
class AnimationActivatorMulti : public AnimationListActivator {
protected:
    float GetDefaultDelay() const override { return -1; } // stands for `m_defaultDelay`, with a delay for each clip
    Sequence Play(ActivatorCallback callback) override;

private:
    Sequence PlayOne(size_t index, ActivatorCallback callback);

    std::vector<float> m_defaultDelay;
    PUBLISH(AnimationActivatorMulti, AnimationListActivator, m_defaultDelay)
};
