#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>
#include <vector>

class ExecutableBooster;

// An interface to the booster cards of one player, for the match's state.
class BoosterHand : public Component {
public:
    using Records = std::vector<std::shared_ptr<ExecutableBooster>>;

    // Returns the cards in the hand, then those that were discarded.
    virtual Records GetHandOfExecutableBoosters() const = 0;
    // Returns the ids of the played cards, in the order in which they were played.
    virtual const std::vector<int32_t>& GetBoosterExecutionOrder() const = 0;
    // Plays the cards that this device hasn't played yet. Returns cards to the hand if the room hasn't accepted them.
    virtual void VerifyBoosterState(const Records& records, const std::vector<int32_t>& order) = 0;
    // Corrects the hand by the room's records: its cards, and which of them are discarded or locked. Called after
    // `VerifyBoosterState`.
    virtual void VerifyCards(const Records& records) = 0;

private:
    PUBLISH(BoosterHand, Component)
};

// An interface to the boosters of both players that are being played, one after the other.
class BoosterQueue : public Component {
public:
    virtual bool IsBoosterExecuting() const = 0;
    // Cancels no booster, only the choices that boosters wait for. Then waits until all queued boosters have run, with
    // their animations.
    virtual Sequence CancelAllExecutingBoosters() = 0;
    // Cancels the same choices, but waits only until all queued boosters have acted.
    virtual Sequence CancelAllChoices() = 0;
    // Whether no queued booster will change the match any more. An animation may still be running.
    virtual bool HaveBoostersActed() const = 0;

private:
    PUBLISH(BoosterQueue, Component)
};
