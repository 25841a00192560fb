#pragma once

#include "boosters/BoosterExecutionWrapper.h"
#include "match/players/BoosterHand.h"
#include "platform/objects/Event.h"

#include <deque>
#include <memory>

class BoosterExecutionState;
class GameFlow;
enum class BoosterEventType : int32_t;

// Runs played boosters, one event after the other, in the same way on both devices.
class BoosterExecutor : public BoosterQueue {
public:
    Event<BoosterExecutionWrapper&> OnBeginExecuting;
    // The steps have run, or the run was aborted. The booster's animation goes on.
    Event<BoosterExecutionWrapper&> FinishedExecutingBoosterSteps;

    static BoosterExecutor& Of(const GameFlow& match);

    // Queues the booster's events of that type. Returns false if it has none.
    bool ExecuteBooster(const std::shared_ptr<ExecutableBooster>& executableBooster, BoosterEventType eventType,
                        bool executedByLocalPlayer, bool executedByBot);
    void EnqueuBoosterEvent(std::shared_ptr<BoosterExecutionWrapper> wrapper);
    bool IsBoosterExecuting() const override { return m_boosterBeingExecuted != nullptr; }
    // These two don't cancel boosters, but only the player's choices. The first waits until all boosters have run, with
    // their animations; the second only until they have changed the match.
    Sequence CancelAllExecutingBoosters() override;
    Sequence CancelAllChoices() override;
    bool HaveBoostersActed() const override;
    // Whether every stage would find its targets. Changes nothing.
    bool CanBoosterBeExecuted(const std::shared_ptr<ExecutableBooster>& executableBooster) const;

    // Creates the steps of the wrapper's event, and adds them to `wrapper.steps`.
    void CreateExecutionSteps(BoosterExecutionWrapper& wrapper);

private:
    void ExecuteBoosterQueue();
    Sequence ExecuteBoosterSteps(std::shared_ptr<BoosterExecutionWrapper> wrapper);
    // True for a card that the local player has just played, if nothing was chosen or the room can't accept the card
    // now.
    static bool ShouldAbort(const BoosterExecutionWrapper& wrapper, bool hasChosen);
    void CancelCurrentBooster();
    // Waits until the run's effects have ended. They reveal the blockers and bonuses that its actions have set. If no
    // other run is unfinished then, also reveals the blockers and bonuses that no effect has revealed.
    Sequence RevealBoardAfterEffects(std::weak_ptr<const BoosterExecutionState> state);
    bool CanBeExecuted(const std::shared_ptr<ExecutableBooster>& executableBooster, bool byLocalPlayer) const;

    std::deque<std::shared_ptr<BoosterExecutionWrapper>> m_boosterQueue;
    std::shared_ptr<BoosterExecutionWrapper> m_boosterBeingExecuted; // until its animation is over
    int m_unfinishedRuns = 0;                                        // the number of runs whose effects still go on
    PUBLISH(BoosterExecutor, BoosterQueue)
};
