/*
 * Looks up product settings in the document "ProductConfigs": reward names are returned as they
 * stand there, while selection rules are searched by pack name.
 */
#include "services/commerce/ProductConfigMethods.h"

#include "services/settings/ConfigDocument.h"

#include <algorithm>

namespace {

const ConfigDocument<ProductConfig> s_config("ProductConfigs");

} // namespace

void ProductConfigMethods::Init() { s_config.Init(); }
const ProductConfig& ProductConfigMethods::GetProductConfig() { return s_config.Get(); }
ProductConfig ProductConfigMethods::GetConfig() { return s_config.Read(); }

OptionalText ProductConfigMethods::GetDailyQuestRewardProductName()
{
    return GetProductConfig().shortDailyQuestRewardProduct;
}

OptionalText ProductConfigMethods::GetLongDailyQuestRewardProductName()
{
    return GetProductConfig().longDailyQuestRewardProduct;
}

std::optional<BoosterSelectionRules> ProductConfigMethods::GetSelectionRulesForPack(std::string_view packName)
{
    const auto& rules = GetProductConfig().boosterSelectionRules;
    // A linear search, so the first entry wins if a pack is listed twice. The caller gets a copy
    // of the rules, not a reference into the config.
    const auto found = std::ranges::find(rules, packName, &BoosterSelectionRules::boosterPackName);
    return found == rules.end() ? std::nullopt : std::optional(*found);
}
