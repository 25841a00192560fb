#include "services/settings/OneTileGiftConfigMethods.h"

#include "connector/Times.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "platform/objects/Time.h"
#include "platform/text/Dates.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/settings/ConfigDocument.h"
#include "services/settings/PlatformCode.h"

#include <algorithm>

namespace {

const ConfigDocument<OneTimeGiftConfig> s_config("OneTimeGiftConfig");

bool IsNow(const OneTimeGift& gift)
{
    const auto start = ReadDate(gift.startDate.value_or("")), end = ReadDate(gift.endDate.value_or(""));
    const int64_t now = Time::UtcNow() + Time::LocalOffset(); // both dates are local times
    // `endDate` names the last second in which the gift can be claimed.
    return start && end && *start <= now && now < *end + Times::MillisecondsPerSecond;
}

bool CanBeGiven(const OneTimeGift& gift)
{
    if (!IsForThisPlatform(gift.platform) || !IsNow(gift)) return false;
    const std::string claimedKey = gift.uniqueGiftKey.value_or(""); // a preference that is set by the claim
    if (!claimedKey.empty() && Preferences::Current().Has(claimedKey)) return false;
    const std::string product = gift.giftProductKey.value_or("");
    if (!CommerceMethods::GetProductWithName(product)) return false;
    // Only a tile back is of no use to players who have it already.
    return gift.giftType != OneTimeGiftType::Tileback || !CommerceHelper::IsUserOwningProduct(product);
}

} // namespace

void OneTileGiftConfigMethods::Init()
{
    s_config.Init([] { Debug::Log("GiftConfig:" + WriteJson(s_config.Get().gifts)); });
}

OneTimeGiftConfig OneTileGiftConfigMethods::GetConfig() { return s_config.Read(); }
std::vector<OneTimeGift> OneTileGiftConfigMethods::GetAllGifts() { return s_config.Get().gifts; }

std::vector<OneTimeGift> OneTileGiftConfigMethods::GetAllValidGiftsForPlayer()
{
    std::vector<OneTimeGift> gifts = GetAllGifts();
    std::erase_if(gifts, [](const OneTimeGift& gift) { return !CanBeGiven(gift); });
    return gifts;
}
