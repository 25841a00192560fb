#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

class FoundSolution;

// Finds a word for the player and lays it on the board. The other device gets the move and lays the same word.
class BoosterActionStepSuggestWord : public BoosterExecutionStep {
public:
    BoosterActionStepSuggestWord() { m_waitForCompletion = true; }

    // Returns the tiles from which the word will be made. `ExecuteStepSequence` then finds the word.
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override;
    void CancelExecuteStep() override { m_isCancelled = true; }
    bool ChoosesTargets() const override { return true; }

private:
    void OnFoundSolutions(std::vector<FoundSolution> solutions);

    std::shared_ptr<const FoundSolution> m_selectedSolution;
    bool m_isCancelled = false;
};
