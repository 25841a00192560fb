#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Operations.h"

// Replaces the player's hand for the next match by random boosters.
class BoosterRandomizer : public Component {
public:
    void RandomizeBoosters();

    OPERATIONS(Component, RandomizeBoosters)
    PUBLISH(BoosterRandomizer, Component)
};
