#pragma once

#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>
#include <vector>

class ExecutableBooster;

// One player's cards, as the match's state tells of them.
class BoosterHand : public Component {
public:
    using Records = std::vector<std::shared_ptr<ExecutableBooster>>;

    // The hand, then what was discarded.
    virtual Records GetHandOfExecutableBoosters() const = 0;
    // Ids of the boosters, in the order in which they were played.
    virtual const std::vector<int32_t>& GetBoosterExecutionOrder() const = 0;
    // Plays what this device hasn't played yet, and gives back what the room hasn't accepted.
    virtual void VerifyBoosterState(const Records& records, const std::vector<int32_t>& order) = 0;
    // Called after that. Corrects which cards there are, and which are discarded or locked, since this may have changed
    // on this device alone.
    virtual void VerifyCards(const Records& records) = 0;

private:
    PUBLISH(BoosterHand, Component)
};

// The cards of both players that are being played.
class BoosterQueue : public Component {
public:
    virtual bool IsBoosterExecuting() const = 0;
    // Ends whatever waits for the player, and is over once all queued boosters have run.
    virtual Sequence CancelAllExecutingBoosters() = 0;
    // The same, but is over as soon as they have acted, without waiting for their animations.
    virtual Sequence CancelAllChoices() = 0;
    virtual bool HasActed() const = 0;

private:
    PUBLISH(BoosterQueue, Component)
};
