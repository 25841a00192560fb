#pragma once

#include "services/commerce/CommerceConfig.h"

#include <cstdint>

class CommerceMethods {
public:
    static CommerceConfig GetConfig();
    // Not built yet: shows a change of the coins before the backend has confirmed it.
    static void LocalPredictCoinChange(int64_t amount) {}
    // Not built yet: asks the backend for the coins that the player has.
    static void UpdateAvailableCoins() {}
};
