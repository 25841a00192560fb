#pragma once

#include "ui/activators/AnimationListActivator.h"

// Several animations side by side, each with its own delay. Its callback comes once for every one of them, when all
// have ended.
class AnimationActivatorMulti : public AnimationListActivator {
protected:
    float GetMissingDelay() const override { return -1; } // each clip player has its own
    Sequence Play(ActivatorCallback callback) override;

private:
    Sequence PlayOne(size_t index, ActivatorCallback callback);

    std::vector<float> m_defaultDelay;
    PUBLISH(AnimationActivatorMulti, AnimationListActivator, m_defaultDelay)
};
