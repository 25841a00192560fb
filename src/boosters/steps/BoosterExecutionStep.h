#pragma once

#include "boosters/BoosterExecutionState.h"
#include "boosters/BoosterExecutionWrapper.h"
#include "platform/objects/Sequence.h"
#include "services/boosters/Booster.h"

#include <memory>
#include <optional>
#include <vector>

class BoosterExecutor;

// Part of a booster's run: picks targets, acts on them or shows effects.
class BoosterExecutionStep {
public:
    virtual ~BoosterExecutionStep() = default;

    // Carries out the step's action, within the call. Returns what the action has changed, so that effects show it.
    virtual std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) { return {}; }
    // Does whatever takes time. This step exists until the sequence has ended.
    virtual Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) { co_await NextFrame(); }
    // Ends the player's choice: whatever was chosen by now counts.
    virtual void CancelExecuteStep() {}
    // Whether the other device can't work out the targets that this step picks, and has to be told them.
    virtual bool ChoosesTargets() const { return false; }

    std::optional<BoosterAction> action; // none in steps that only pick targets or show effects
    BoosterExecutor* executor = nullptr; // runs this step
    bool m_waitForCompletion = false;    // whether the next step waits for the end of the sequence
};
