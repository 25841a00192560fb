#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct BoosterPowerLevel {
    std::string name;
    int32_t power = 0; // the energy that the card costs
    FIELDS(BoosterPowerLevel, name, power)
};

// The energy bar of players who have reached a certain level.
struct BoosterBarLevel {
    int32_t unlockedAt = 0; // the player's level
    int32_t maxEnergyAmount = 0;
    double minutesPerEnergyGain = 0;
    int32_t energyUnitsPerEnergyGain = 0;
    int32_t costForRefillAll = 0; // the price of a whole bar
    FIELDS(BoosterBarLevel, unlockedAt, maxEnergyAmount, minutesPerEnergyGain, energyUnitsPerEnergyGain,
           costForRefillAll)
};

// The document "EnergyConfig1" of the server's settings.
struct EnergyConfig {
    std::optional<std::vector<BoosterPowerLevel>> powerLevel;
    std::vector<BoosterBarLevel> energyBarLevels; // ascending
    double minutesPerEnergyUnit = 0;              // not used by this version of the game
    bool canOvershootEnergy = false;              // rewards may fill the bar beyond its end
    FIELDS(EnergyConfig, powerLevel, energyBarLevels, minutesPerEnergyUnit, canOvershootEnergy)
};

// The rules of energy at the player's level. Without settings, defaults apply.
class EnergyConfigMethods {
public:
    static void Init();
    static const EnergyConfig& GetEnergyConfig();
    static EnergyConfig GetConfig(); // parses the document anew

    static bool CanOvershoot();
    static int32_t GetPowerLevelForBooster(std::string_view boosterName); // 1 if the booster isn't listed
    static int32_t GetMaxEnergy();
    // Energy comes back in steps: how long a step takes, and how much energy it brings.
    static double MinutesPerEnergyGain();
    static int32_t EnergyPerEnergyGain();
    static int32_t PriceForRefillAll();
};
