#pragma once

#include "platform/objects/Component.h"

// Gives the player a random selection of boosters.
class BoosterRandomizer : public Component {
public:
    void RandomizeBoosters();
    PUBLISH(BoosterRandomizer, Component)
};
