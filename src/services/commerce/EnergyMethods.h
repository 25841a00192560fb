#pragma once

#include "platform/objects/Event.h"

#include <cstdint>

// The player's energy. A match costs as much energy as the cards in the hand, and energy comes back with time.
class EnergyMethods {
public:
    static bool IsEnergyFull();
    // False if the bar is full or energy is unlimited: players shouldn't pay then. First adds the energy that has come
    // back by now.
    static bool CanRefill();
    static bool ShouldScheduleNotification();
    // In milliseconds; negative if the next gain is overdue.
    static int64_t TimeUntilNextEnergy();
    // Despite its name, how long it takes until energy is full, in ticks of 100 nanoseconds.
    static int64_t TimeUntilEnergyFullTimestamp();
    // Adds the energy that has come back since the last call.
    static void TryRegenerateEnergy();

    // The energy that the selected hand for classic matches costs.
    static int32_t EnergyDrawnForSelection();
    static int32_t AdditionalEnergyNeededForSelection();
    // Pays for that hand. Costs nothing if energy is unlimited, or if the player owns only a few cards.
    static void TryConsumeEnergyForSelection();

    // With `withOverShoot`, the bar may be filled beyond its end if the settings allow it.
    static void RefillEnergyAmount(int32_t amount, bool withOverShoot);
    static void RefillEnergyToMax();
    // Removes energy that the player got for a purchase which the backend then refused.
    static void TakeBackEnergy(int32_t amount);

    // Raised after every change, also when unlimited energy begins.
    static Event<>& OnEnergyChanged();
};
