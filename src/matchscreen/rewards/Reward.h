#pragma once

#include "platform/objects/Component.h"

struct EndStateForPlayer;
struct TarnwickUser;

// A row of the result screen: something that the player has gained or lost in the match.
class Reward : public Component {
public:
    // Fills the row, and stores the gain or loss in the player's data. Returns false if there is nothing to show.
    // Called once a match.
    virtual bool SetUpReward(const EndStateForPlayer& state, const TarnwickUser& opponent) = 0;
    // Called when the row has appeared.
    virtual void OnActivation() = 0;

private:
    PUBLISH(Reward, Component)
};
