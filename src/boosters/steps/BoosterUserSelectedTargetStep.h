#pragma once

#include "boosters/steps/BoosterTargetStep.h"

// Lets the player choose: tiles and squares on the darkened screen, or a letter in the tile picker.
class BoosterUserSelectedTargetStep : public BoosterTargetStep {
public:
    BoosterUserSelectedTargetStep(const BoosterTarget& target, std::shared_ptr<const Booster> booster)
        : BoosterTargetStep(target), m_booster(std::move(booster))
    {
    }

    Sequence ExecuteStepSequence(std::shared_ptr<BoosterExecutionState> state) override;
    void CancelExecuteStep() override;
    bool ChoosesTargets() const override { return true; }

    // Returns the candidates: one list for each kind of target that the stage names.
    std::vector<TargetList> GetFilteredBoosterTargets() const;

private:
    void StartChoosing();
    void StopChoosing();
    // Darkens everything but `objects`, among which the player chooses. If the choice is among new letters (`records`),
    // opens the tile picker, which stays bright instead.
    void SetupDimmer(const std::vector<std::shared_ptr<Tile>>& records, std::vector<Ref<SceneObject>> objects);

    void TileClicked(ActiveLetterTile& tile);
    void BoardSquareClicked(BoardSquare& square);
    // Selects the target, or deselects it. Returns whether it is selected now.
    bool Toggle(const BoosterTargetObject& target);
    void CheckSelectionComplete();

    const std::shared_ptr<const Booster> m_booster;
    std::vector<TargetList> m_selectionList; // the candidates
    TargetList m_currentSelection;           // in the order of the clicks
    bool m_selectionComplete = false;
    Object m_choice; // owns the callbacks of this choice: they end when this step is destroyed
};
