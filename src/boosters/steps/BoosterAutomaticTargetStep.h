#pragma once

#include "boosters/steps/BoosterTargetStep.h"

class GamePlayer;

// Picks targets by a rule and the run's seed, so that both devices pick the same.
class BoosterAutomaticTargetStep : public BoosterTargetStep {
public:
    BoosterAutomaticTargetStep(const BoosterTarget& target, const BoosterExecutionWrapper& wrapper)
        : BoosterTargetStep(target),
          m_executedByLocalPlayer(wrapper.executedByLocalPlayer),
          m_booster(wrapper.executableBooster)
    {
    }

    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override;

    TargetList GetBoosterTargets(int32_t seed) const;
    // Returns the candidates: one list for each kind of target that the stage names.
    std::vector<TargetList> GetSelectionLists() const;
    // Joins the lists if the stage picks from all candidates together. Leaves them as they are if it picks from each
    // list.
    void SetSelectionOptions(std::vector<TargetList>& lists) const;
    // Picks the targets from the candidates.
    TargetList GetSelectionList(std::vector<TargetList> lists, int32_t seed) const;

private:
    const bool m_executedByLocalPlayer;
    const std::shared_ptr<ExecutableBooster> m_booster;
    TargetList m_previousTargets; // of the stage before
};
