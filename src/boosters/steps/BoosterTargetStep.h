#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

// Begins a stage: fills the run's target list.
class BoosterTargetStep : public BoosterExecutionStep {
public:
    using TargetList = std::vector<BoosterTargetObject>;

    // Keeps vowels or consonants, if the stage asks for them. What is kept is then in reverse order.
    std::vector<TargetList> FilterTargetList(std::vector<TargetList> lists) const;

    const BoosterTarget targetData;

protected:
    explicit BoosterTargetStep(const BoosterTarget& target) : targetData(target) { m_waitForCompletion = true; }

    // Returns the pending tiles to the hand if the stage asks for it. True if there were any.
    bool ReturnTilesToHand() const;
    static constexpr float ReturnTime = 0.5f;

    // Adds the candidates as a list, if the target mask has that bit.
    template <class Candidates>
    void AddCandidates(std::vector<TargetList>& lists, BoosterTargetMask bit, Candidates&& candidates) const
    {
        if (!(targetData.targetMask & bit)) return;
        const auto found = candidates();
        lists.emplace_back(found.begin(), found.end());
    }
};
