#pragma once

#include "boosters/steps/BoosterExecutionStep.h"

class GamePlayer;

// What boosters do to a match, a class for each kind of action. They act on the run's target list, and skip targets
// that they can't act on.

// Returns null for an action that does nothing. `targetMask` has the kinds of targets among which the action's stage
// picks.
std::shared_ptr<BoosterExecutionStep> MakeBoosterActionStep(const BoosterAction& action, BoosterTargetMask targetMask);

// ---- scores ----

class BoosterActionStepModifyScore : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
    int32_t GetNewScore(const Tile& tile) const;
};
class BoosterActionStepShuffleScore : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Adds the amount to the player's score, or subtracts it, once for each target. Any kind of target counts.
class BoosterActionStepPlayerScoreModifier : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};

// ---- tiles and hands ----

class BoosterActionStepDiscardTile : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Draws tiles for the players whose hands are in the stage's target mask.
class BoosterActionStepDrawTile : public BoosterExecutionStep {
public:
    explicit BoosterActionStepDrawTile(BoosterTargetMask targetMask) : m_targetMask(targetMask) {}
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;

private:
    // A negative count fills the hand.
    static std::vector<EffectTarget> DrawTiles(int tilesToDraw, GamePlayer& player);
    const BoosterTargetMask m_targetMask;
};
// Sets the number of tiles to which a hand is filled up. In spite of the name, this may also be smaller than before.
class BoosterActionIncreaseHandSize : public BoosterExecutionStep {
public:
    explicit BoosterActionIncreaseHandSize(BoosterTargetMask targetMask) : m_targetMask(targetMask) {}
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;

private:
    const BoosterTargetMask m_targetMask;
};
// Marks tiles. Those that aren't played in this turn are discarded when the next one begins.
class BoosterActionStepDiscardIfInHand : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Returns the tiles, which an effect then turns over for a while.
class BoosterActionStepRevealOpponentTiles : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Adds copies of the tiles to the hand of the card's player.
class BoosterActionStepCopyTile : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Adds tiles to the hand of their owner: new letters, or tiles that lie elsewhere.
class BoosterActionStepAddToHand : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Locks tiles until the opponent's next turn is over.
class BoosterActionStepLockTile : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};

// ---- the clock ----

// Stops the clock for a while, or changes the length of a later turn.
class BoosterActionStepModifyTime : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
    void ChangeLaterTurn(const BoosterExecutionState& state) const;
};

// ---- the board ----

class BoosterActionStepAddBlocker : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
class BoosterActionStepRemoveBlocker : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Removes the last word from the board.
class BoosterActionStepRemoveWord : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Changes the squares' bonuses, and leaves the new ones on the blackboard. Effects show them.
class BoosterActionStepSetSquareBonus : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Moves the targets' bonuses to other squares.
class BoosterActionStepRandomPosition : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};

// ---- booster cards ----

// Gives a player random cards: as many as the amount says. If that is negative, the owner of each target gets one card.
class BoosterActionStepDrawBooster : public BoosterExecutionStep {
public:
    explicit BoosterActionStepDrawBooster(BoosterTargetMask targetMask) : m_targetMask(targetMask) {}
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;

private:
    const BoosterTargetMask m_targetMask;
};
class BoosterActionStepDiscardBooster : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Lets played cards be played once more.
class BoosterActionStepReactivateBooster : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
// Finds the card among the targets that was played last, and runs the steps of its booster once more.
class BoosterActionStepActivateBoosterCopy : public BoosterExecutionStep {
public:
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
    // Returns the last card that was played and doesn't copy others itself. Null if there is none.
    static BoosterCard* FindOriginal(const std::vector<BoosterTargetObject>& targets);
};
class BoosterActionStepLockBooster : public BoosterExecutionStep {
    std::vector<EffectTarget> ExecuteStep(BoosterExecutionState& state) override;
};
