#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <string>
#include <vector>

// How many cards of each rarity the shop offers on a day of the week.
struct DailyCardConfig {
    OptionalText day; // abbreviated in any language of the game: "Mon", "mån"
    int32_t common = 0;
    int32_t rare = 0;
    int32_t epic = 0;
    FIELDS(DailyCardConfig, day, common, rare, epic)
};

// The document "ShopConfig1" of the server's settings.
struct ShopConfig {
    bool dailyDustBoostersOn = false; // whether the shop sells cards for dust
    std::vector<DailyCardConfig> days;
    FIELDS(ShopConfig, dailyDustBoostersOn, days)
};

class ShopConfigMethods {
public:
    static void Init();
    static const ShopConfig& GetShopConfig();
    static ShopConfig GetConfig(); // parses the document anew
    // Returns two common cards and a rare one if today isn't listed.
    static DailyCardConfig GetTodaysCardConfig();
};
