#pragma once

#include "services/commerce/CommerceMethods.h"

#include <cstdint>
#include <vector>

// The cards that the shop sells for one day, which ends at midnight in the player's time zone.
class DailyCards {
public:
    // Returns today's cards. Draws new ones if the last day is over. Empty if the shop sells no daily cards.
    static CommerceMethods::Products GetProducts();
    // Milliseconds until new cards replace today's; 0 if the day is over, or if no cards were ever drawn.
    static int64_t TimeLeft();
};
