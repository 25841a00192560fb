#pragma once

#include "boosters/steps/BoosterTargetStep.h"

// Uses the targets that the opponent has chosen: the player of the other device, or this device's bot.
class BoosterOpponentTargetStep : public BoosterTargetStep {
public:
    BoosterOpponentTargetStep(const BoosterTarget& target, TargetList targets)
        : BoosterTargetStep(target), opponentTargets(std::move(targets))
    {
    }

    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override
    {
        if (ReturnTilesToHand()) co_await Seconds(ReturnTime);
        state->targetList = opponentTargets;
        co_await NextFrame();
    }

    const TargetList opponentTargets;
};
