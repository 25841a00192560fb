#pragma once

#include "connector/Commerce.h"
#include "platform/json/Record.h"

#include <cstdint>
#include <optional>
#include <string_view>

// These records are what `CommerceProduct::config` holds for some kinds of products, as JSON.

// The starter pack, and other bundles that are offered for a while.
struct ConfigOfferBundle {
    std::string oneTimeMarker; // players who own this product have used the offer
    int32_t expiresInHours = 48;
    float percentOff = 0.85f; // a fraction: 0.85 is 85 %
    int32_t gamesPlayed = 4;  // by the player, before the offer is shown
    FIELDS(ConfigOfferBundle, oneTimeMarker, expiresInHours, percentOff, gamesPlayed)
};

// Products that turn advertising off.
struct ConfigAdsFree {
    bool adFree = false;
    int32_t days = 30; // -1: for ever
    FIELDS(ConfigAdsFree, adFree, days)
};

// Products that make energy unlimited for a while.
struct UnlimitedEnergyConfig {
    int32_t time = 8; // hours
    FIELDS(UnlimitedEnergyConfig, time)
};

// Questions about products and what the player has of them.
class CommerceHelper {
public:
    // Sprites beside prices.
    static constexpr const char* CoinCurrencyIcon = "coin_icon_topbar";
    static constexpr const char* GemCurrencyIcon = "gem_icon_topbar";

    // Each reads `CommerceProduct::config`. Returns nothing if it isn't a record at all.
    static std::optional<ConfigOfferBundle> GetOfferBundleConfig(const OptionalText& state);
    static std::optional<ConfigAdsFree> GetAdsFreeConfig(const OptionalText& state);
    static std::optional<UnlimitedEnergyConfig> GetEnergyConfig(const OptionalText& state);

    static bool IsUserOwningProduct(std::string_view productName);

    // Whether advertising is off, for a while or for ever.
    static bool IsAdsFreePurchased();
    static bool IsProductGivingAdsFree(const OstrelConnector::CommerceProduct& product);
    static int32_t DaysProductIsRemovingAds(const OstrelConnector::CommerceProduct& product);

    // The starter pack is shown for some hours to players who have played a few matches.
    static bool ShouldShowStarterPack(const OstrelConnector::CommerceProduct& starterPack);
    static bool HasShownStarterPack();
    static void SetStarterPackTime(const OstrelConnector::CommerceProduct& starterPack); // the hours begin now
    static int32_t ExpirationHoursForOfferBundle(const OstrelConnector::CommerceProduct& product);
    static bool OwnsOnetimePurchaseForOfferBundle(const OstrelConnector::CommerceProduct& bundleProduct);
};
