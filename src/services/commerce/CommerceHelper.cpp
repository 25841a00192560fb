/*
 * Answers questions about products by reading the JSON in their config and comparing it with the
 * player's inventory and saved state. The readers give a record or nothing, and the other methods
 * decide what a missing record means. Times are server ticks in the player state, where the
 * starter pack's end also tells whether it was shown.
 */
#include "services/commerce/CommerceHelper.h"

#include "connector/Times.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

#include <algorithm>

using OstrelConnector::CommerceProduct;

namespace {

template <class T>
std::optional<T> ReadConfig(const OptionalText& text)
{
    // Absent text is parsed as empty text, which is no JSON object, so `*text` is reached only
    // when there is text.
    const auto json = JsonValue::Parse(text.value_or(""));
    return json && json->IsObject() ? ReadJson<T>(*text) : std::nullopt;
}

} // namespace

std::optional<ConfigOfferBundle> CommerceHelper::GetOfferBundleConfig(const OptionalText& state)
{
    return ReadConfig<ConfigOfferBundle>(state);
}
std::optional<ConfigAdsFree> CommerceHelper::GetAdsFreeConfig(const OptionalText& state)
{
    return ReadConfig<ConfigAdsFree>(state);
}
std::optional<UnlimitedEnergyConfig> CommerceHelper::GetEnergyConfig(const OptionalText& state)
{
    return ReadConfig<UnlimitedEnergyConfig>(state);
}

bool CommerceHelper::IsUserOwningProduct(std::string_view productName)
{
    const auto player = UserMethods::Player();
    return player && player->inventory && std::ranges::any_of(*player->inventory, [&](const auto& item) {
               // An entry can remain with a count of 0 after its copies were sold, so a matching
               // name isn't enough.
               return item.name == productName && item.count > 0;
           });
}

bool CommerceHelper::IsAdsFreePurchased()
{
    const int64_t end = UserMethods::PlayerState().AdsFreeTimestamp;
    constexpr int64_t ForEver = -1;
    // The mark -1 needs its own test, since as a time it would lie in the past.
    return end == ForEver || end > CommonHelper::GetCurrentServerTicks();
}

bool CommerceHelper::IsProductGivingAdsFree(const CommerceProduct& product)
{
    return GetAdsFreeConfig(product.config).value_or(ConfigAdsFree()).adFree;
}

int32_t CommerceHelper::DaysProductIsRemovingAds(const CommerceProduct& product)
{
    const auto config = GetAdsFreeConfig(product.config);
    return config ? config->days : 0;
}

bool CommerceHelper::ShouldShowStarterPack(const CommerceProduct& starterPack)
{
    const auto offer = GetOfferBundleConfig(starterPack.config);
    if (!offer || OwnsOnetimePurchaseForOfferBundle(starterPack)) return false;
    const TWUserState& state = UserMethods::PlayerState();
    if (state.GamesPlayed < offer->gamesPlayed) return false;
    // Before the first showing the end is 0, so the pack may appear. A past end stays above 0,
    // which keeps an expired pack hidden until `SetStarterPackTime` sets a new one.
    return !HasShownStarterPack() || state.StarterBundleEndsTimestamp > CommonHelper::GetCurrentServerTicks();
}

bool CommerceHelper::HasShownStarterPack() { return UserMethods::PlayerState().StarterBundleEndsTimestamp > 0; }

void CommerceHelper::SetStarterPackTime(const CommerceProduct& starterPack)
{
    // Without a readable offer the hours are 0: the pack then counts as shown and its time as
    // over.
    UserMethods::PlayerState().StarterBundleEndsTimestamp =
        CommonHelper::GetCurrentServerTicks() + ExpirationHoursForOfferBundle(starterPack) * Times::TicksPerHour;
    UserMethods::UpdatePlayerState();
}

int32_t CommerceHelper::ExpirationHoursForOfferBundle(const CommerceProduct& product)
{
    const auto offer = GetOfferBundleConfig(product.config);
    return offer ? offer->expiresInHours : 0;
}

bool CommerceHelper::OwnsOnetimePurchaseForOfferBundle(const CommerceProduct& bundleProduct)
{
    const auto offer = GetOfferBundleConfig(bundleProduct.config);
    return offer && IsUserOwningProduct(offer->oneTimeMarker);
}
