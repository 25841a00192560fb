/*
 * Answers what energy costs and how it comes back, from the settings in "EnergyConfig1". The costs
 * of boosters are copied into a map by `ReadPowerLevels`, which `Init` hands to the document. The
 * rules of the bar are looked up anew on each call, so they follow the player's level without any
 * update.
 */
#include "services/commerce/EnergyConfigMethods.h"

#include "services/player/UserMethods.h"
#include "services/settings/ConfigDocument.h"

#include <map>

namespace {

const ConfigDocument<EnergyConfig> s_config("EnergyConfig1");
// `std::less<>` allows a search by `string_view` without building a string.
const WorldValue<std::map<std::string, int32_t, std::less<>>> s_power; // energy that a booster costs, by its name

void ReadPowerLevels()
{
    const auto& levels = s_config.Get().powerLevel;
    if (!levels) return; // the earlier levels stay
    s_power->clear();
    // If a name is listed twice, `emplace` keeps the first entry.
    for (const BoosterPowerLevel& level : *levels)
        s_power->emplace(level.name, level.power);
}

// Null before the login, and below the first level.
const BoosterBarLevel* FindBarLevel()
{
    const auto player = UserMethods::Player();
    if (!player) return nullptr;
    const int32_t level = player->GetLevel();
    const auto& levels = s_config.Get().energyBarLevels;
    // Searches from the highest level down, which relies on the ascending order. With bars at 1, 5
    // and 10, a player at level 7 gets the one for 5.
    for (auto bar = levels.rbegin(); bar != levels.rend(); ++bar)
        if (bar->unlockedAt <= level) return &*bar;
    return nullptr;
}

} // namespace

void EnergyConfigMethods::Init() { s_config.Init(&ReadPowerLevels); }
const EnergyConfig& EnergyConfigMethods::GetEnergyConfig() { return s_config.Get(); }
EnergyConfig EnergyConfigMethods::GetConfig() { return s_config.Read(); }
bool EnergyConfigMethods::CanOvershoot() { return GetEnergyConfig().canOvershootEnergy; }

int32_t EnergyConfigMethods::GetPowerLevelForBooster(std::string_view boosterName)
{
    const auto found = s_power->find(boosterName);
    return found == s_power->end() ? 1 : found->second;
}

// This and the functions below return a default if the settings have no entry for the player's level.
int32_t EnergyConfigMethods::GetMaxEnergy()
{
    const BoosterBarLevel* bar = FindBarLevel();
    return bar ? bar->maxEnergyAmount : 20;
}

double EnergyConfigMethods::MinutesPerEnergyGain()
{
    const BoosterBarLevel* bar = FindBarLevel();
    // An entry of 0 or less counts as missing, so the result is always positive.
    return bar && bar->minutesPerEnergyGain > 0 ? bar->minutesPerEnergyGain : 10;
}

int32_t EnergyConfigMethods::EnergyPerEnergyGain()
{
    const BoosterBarLevel* bar = FindBarLevel();
    return bar ? bar->energyUnitsPerEnergyGain : 10;
}

int32_t EnergyConfigMethods::PriceForRefillAll()
{
    const BoosterBarLevel* bar = FindBarLevel();
    return bar ? bar->costForRefillAll : 100;
}
