#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

// Lets effects ripple over the targets, each after a delay of its own.
class BoosterEffectGroupStep : public BoosterExecutionStep {
public:
    BoosterEffectGroupStep(const BoosterEffectGroup& group, bool isLocalPlayer)
        : effectGroup(group), isLocalPlayer(isLocalPlayer)
    {
    }

    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override;

private:
    // Returns the seconds after which each target gets its effects.
    std::vector<float> GetDelays(const std::vector<BoosterTargetObject>& targets) const;

    const BoosterEffectGroup effectGroup;
    const bool isLocalPlayer; // has played the booster
};
