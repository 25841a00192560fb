#pragma once

#include "platform/objects/Component.h"

// Draws its object and all below it as one thing: where it overlaps others it lies before or behind them as a whole,
// and its own parts are drawn in the order of the tree, however it is turned. The parts must share one sorting order.
class SortingGroup : public Component {
    PUBLISH(SortingGroup, Component)
};
