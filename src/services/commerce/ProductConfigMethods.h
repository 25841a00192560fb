#pragma once

#include "services/boosters/BoosterSelectionRules.h"

#include <optional>
#include <string_view>
#include <vector>

// The document "ProductConfigs" of the server's settings.
struct ProductConfig {
    OptionalText dailyQuestRewardProduct; // not used by this version of the game
    OptionalText longDailyQuestRewardProduct;
    OptionalText shortDailyQuestRewardProduct;
    std::vector<BoosterSelectionRules> boosterSelectionRules;
    FIELDS(ProductConfig, dailyQuestRewardProduct, longDailyQuestRewardProduct, shortDailyQuestRewardProduct,
           boosterSelectionRules)
};

class ProductConfigMethods {
public:
    static void Init();
    static const ProductConfig& GetProductConfig();
    static ProductConfig GetConfig(); // parses the document anew

    // The products that are given for the short and the long daily challenge.
    static OptionalText GetDailyQuestRewardProductName();
    static OptionalText GetLongDailyQuestRewardProductName();
    // Returns nothing if the pack isn't listed.
    static std::optional<BoosterSelectionRules> GetSelectionRulesForPack(std::string_view packName);
};
