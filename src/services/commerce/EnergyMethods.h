#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

// The player's energy: matches with cards draw on it, and it comes back with time.
class EnergyMethods {
public:
    static bool IsEnergyFull();
    // False if the bar is full, counting what has come back by now, or energy is unlimited: players shouldn't pay then.
    static bool CanRefill();
    static bool ShouldScheduleNotification();
    // Milliseconds; negative when a step is overdue.
    static int64_t TimeUntilNextEnergy();
    // Ticks of 100 nanoseconds.
    static int64_t TimeUntilEnergyFullTimestamp();
    // Gives what has come back since the last time.
    static void TryRegenerateEnergy();

    // What the selected classic hand costs.
    static int32_t EnergyDrawnForSelection();
    static int32_t AdditionalEnergyNeededForSelection();
    // Takes it from the player's energy.
    static void TryConsumeEnergyForSelection();

    static void RefillEnergyAmount(int32_t amount, bool withOverShoot);
    static void RefillEnergyToMax();
    // Takes back energy that was given before the backend refused the purchase.
    static void TakeBackEnergy(int32_t amount);

    // After every change, also when unlimited energy begins.
    static Event<>& OnEnergyChanged();
};
