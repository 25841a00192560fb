#include "shop/DailyCards.h"

#include "connector/Times.h"
#include "services/boosters/BoosterLoader.h"
#include "services/commerce/ShopConfigMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

#include <algorithm>

namespace {

using Cards = std::vector<BoosterLoader::Definition>;

// Milliseconds since 1970 in the player's time zone, so that a new day begins at the player's midnight.
int64_t LocalNow() { return CommonHelper::TimestampInMilliSecondsLocalTime(CommonHelper::GetCurrentServerTime()); }

Cards DrawAndStore()
{
    const DailyCardConfig today = ShopConfigMethods::GetTodaysCardConfig();
    const BoosterLoader& boosters = *BoosterLoader::Instance();
    const Cards epic = boosters.GetRandomEpicBooster(/*amount=*/today.epic);
    // Beginners may not have unlocked enough epic cards: common cards replace the missing ones.
    const int32_t missingEpics = today.epic - static_cast<int32_t>(epic.size());
    Cards cards = boosters.GetRandomCommonBooster(today.common + missingEpics);
    for (const Cards& more : {boosters.GetRandomRareBooster(today.rare), epic})
        cards.insert(cards.end(), more.begin(), more.end());
    UserMethods::PlayerState().SetDailyCardsInShop(cards);
    UserMethods::UpdatePlayerState();
    return cards;
}

} // namespace

// `DailyCardsTimestampEnd` is in local time, unlike all other times in the player's document.
int64_t DailyCards::TimeLeft()
{
    const int64_t end = UserMethods::PlayerState().DailyCardsTimestampEnd;
    return end == 0 ? 0 : std::max<int64_t>(0, Times::UnixFromTicks(end) - LocalNow());
}

CommerceMethods::Products DailyCards::GetProducts()
{
    if (!ShopConfigMethods::GetShopConfig().dailyDustBoostersOn) return {};
    TWUserState& state = UserMethods::PlayerState();
    const int64_t tomorrow =
        Times::TicksFromUnix((LocalNow() / Times::MillisecondsPerDay + 1) * Times::MillisecondsPerDay);
    const bool isNewDay = TimeLeft() == 0;
    // The stored end is later than `tomorrow` if it was set while the clock was ahead.
    if (isNewDay || state.DailyCardsTimestampEnd > tomorrow) {
        state.DailyCardsTimestampEnd = tomorrow;
        UserMethods::UpdatePlayerState();
    }
    Cards cards = isNewDay ? DrawAndStore() : state.ConvertedDailyCardsInShop();
    if (cards.empty()) cards = DrawAndStore(); // this version of the game may know none of the stored cards

    CommerceMethods::Products products;
    for (const auto& card : cards)
        if (card) products.push_back(CommerceMethods::GetBoosterProduct(card->boosterInternalName));
    return products;
}
