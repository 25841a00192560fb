#pragma once

#include "services/CommerceConfig.h"

#include <cstdint>

class CommerceMethods {
public:
    static CommerceConfig GetConfig();
    // Shows a change of the coins before the backend has confirmed it.
    static void LocalPredictCoinChange(int64_t amount) {}
    // Asks the backend for the coins that the player has.
    static void UpdateAvailableCoins() {}
};
