#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Operations.h"

// Deals the player another hand for the next match, at random.
class BoosterRandomizer : public Component {
public:
    void RandomizeBoosters();

    OPERATIONS(Component, RandomizeBoosters)
    PUBLISH(BoosterRandomizer, Component)
};
