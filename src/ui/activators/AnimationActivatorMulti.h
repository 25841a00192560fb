#pragma once

#include "ui/activators/AnimationListActivator.h"

// Plays several clips at the same time, each after its own delay. When all have ended, the callback is called as many
// times as there are clips.
class AnimationActivatorMulti : public AnimationListActivator {
protected:
    float GetDefaultDelay() const override { return -1; } // each clip then has its own from `m_defaultDelay`
    Sequence Play(ActivatorCallback callback) override;

private:
    Sequence PlayOne(size_t index, ActivatorCallback callback);

    std::vector<float> m_defaultDelay; // in the order of the players; 0 for those beyond its end
    PUBLISH(AnimationActivatorMulti, AnimationListActivator, m_defaultDelay)
};
