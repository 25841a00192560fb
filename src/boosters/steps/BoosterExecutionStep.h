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

    // Actions happen at once, and tell the effects what they have done.
    virtual std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) { return {}; }
    // Runs on the executor, which keeps this step until the sequence has ended.
    virtual Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) { co_await NextFrame(); }
    virtual void CancelExecuteStep() {}
    // Whether the other device needs to be told the targets that this step leaves.
    virtual bool ChoosesTargets() const { return false; }

    std::optional<BoosterAction> action; // of action steps
    BoosterExecutor* executor = nullptr;
    bool m_waitForCompletion = false; // the next step begins when the sequence has ended
};
