/*
 * Tells how many cards the shop offers today, by searching the document "ShopConfig1" for the
 * current weekday.
 */
#include "services/commerce/ShopConfigMethods.h"

#include "connector/Utils.h"
#include "platform/device/Device.h"
#include "platform/text/Dates.h"
#include "services/player/CommonHelper.h"
#include "services/settings/ConfigDocument.h"

#include <algorithm>

namespace {

const ConfigDocument<ShopConfig> s_config("ShopConfig1");

} // namespace

void ShopConfigMethods::Init() { s_config.Init(); }
const ShopConfig& ShopConfigMethods::GetShopConfig() { return s_config.Get(); }
ShopConfig ShopConfigMethods::GetConfig() { return s_config.Read(); }

DailyCardConfig ShopConfigMethods::GetTodaysCardConfig()
{
    const int64_t now = CommonHelper::GetCurrentServerTime();
    // The offset is added to the server's time so that the day changes at local midnight.
    const std::string today =
        ShortWeekday(now + OstrelConnector::Utils::GetUtcOffset(now), Device::Current().GetLocale());
    const auto& days = GetShopConfig().days;
    // Compares names of days as text, so an entry is found only if it is written in the device's
    // language.
    const auto found = std::ranges::find(days, OptionalText(today), &DailyCardConfig::day);
    return found == days.end() ? DailyCardConfig{.common = 2, .rare = 1} : *found;
}
