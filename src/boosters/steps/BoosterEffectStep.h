#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

class BaseEffect;

// Shows one effect of a stage, while the run goes on.
class BoosterEffectStep : public BoosterExecutionStep {
public:
    BoosterEffectStep(const BoosterEffect& effect, bool isLocalPlayer)
        : boosterEffect(effect), isLocalPlayer(isLocalPlayer)
    {
    }

    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override;

private:
    Sequence ShowOnEach(std::shared_ptr<BoosterExecutionState> state, std::vector<BoosterTargetObject> targets);
    void ShowOnAll(const std::shared_ptr<BoosterExecutionState>& state,
                   const std::vector<BoosterTargetObject>& targets) const;
    // Returns null if the effect is only a sound, or if its template is missing.
    BaseEffect* Create(const std::shared_ptr<BoosterExecutionState>& state, EffectInstanceCount instanceType,
                       int32_t instanceNumber) const;

    const BoosterEffect boosterEffect;
    const bool isLocalPlayer; // has played the booster
};
