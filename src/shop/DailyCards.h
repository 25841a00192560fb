#pragma once

#include "services/commerce/CommerceMethods.h"

#include <cstdint>
#include <vector>

// The cards that the shop offers until midnight, as the player's own clock has it.
class DailyCards {
public:
    // Draws new ones when it's time. Empty when the shop sells none.
    static CommerceMethods::Products GetProducts();
    // Milliseconds until the next ones; 0 when they are due.
    static int64_t TimeLeft();
};
