#pragma once

#include <cstdint>

class EnergyMethods {
public:
    // What the selected classic hand costs.
    static int32_t EnergyDrawnForSelection();
    // Takes it from the player's energy.
    static void TryConsumeEnergyForSelection();
};
