#pragma once

#include "platform/objects/Component.h"

// Draws its object and all objects below it as one thing: where they overlap other things, all of them are in front of
// those or all behind them. Among themselves they are drawn in the order of the tree, however the object is rotated.
// They must have the same sorting layer and order.
class SortingGroup : public Component {
    PUBLISH(SortingGroup, Component)
};
