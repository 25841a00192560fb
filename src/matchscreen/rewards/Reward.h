#pragma once

#include "platform/objects/Component.h"

struct EndStateForPlayer;
struct TarnwickUser;

// A row of the result page: something that the match has brought.
class Reward : public Component {
public:
    // Takes the player's result over; false when there is nothing to show. Once a match.
    virtual bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) = 0;
    // The row has appeared.
    virtual void OnActivation() = 0;

private:
    PUBLISH(Reward, Component)
};
