#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

// The first step of a stage: picks the targets of its actions and effects.
class BoosterTargetStep : public BoosterExecutionStep {
public:
    using TargetList = std::vector<BoosterTargetObject>;

    // If the stage asks for vowels or consonants, removes all other targets, and reverses the order of the rest.
    std::vector<TargetList> FilterTargetList(std::vector<TargetList> lists) const;

    const BoosterTarget targetData;

protected:
    explicit BoosterTargetStep(const BoosterTarget& target) : targetData(target) { m_waitForCompletion = true; }

    // If the stage asks for it, returns the pending tiles to the hand. The result is whether there were any. They need
    // `ReturnTime` seconds to get there.
    bool ReturnTilesToHand() const;
    static constexpr float ReturnTime = 0.5f;

    // If the stage's target mask has that bit, calls `candidates`, and adds the targets that it returns as a list.
    template <class Candidates>
    void AddCandidates(std::vector<TargetList>& lists, BoosterTargetMask bit, Candidates&& candidates) const
    {
        if (!(targetData.targetMask & bit)) return;
        const auto found = candidates();
        lists.emplace_back(found.begin(), found.end());
    }
};
