#pragma once

#include "connector/OstrelCache.h"
#include "connector/Users.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace OstrelConnector {

// The records for what the backend sells, and for what the player owns.

struct CommercePrice {
    int32_t currency = 0; // 1 coins, 10 gems, 11 dust
    int64_t amount = 0;
    FIELDS(CommercePrice, currency, amount)

    // Returns the currency as requests name it.
    std::string GetCurrencyId() const { return std::to_string(currency); }
};

struct CommerceBundleConfigEntry {
    std::string productName;
    int32_t amount = 0;
    FIELDS(CommerceBundleConfigEntry, productName, amount)
};

struct CommerceBundleConfig {
    int32_t numberOfEntriesToPick = 0; // at random, each time a bundle is opened; 0: the player gets all entries
    std::vector<CommerceBundleConfigEntry> bundleEntries;
    FIELDS(CommerceBundleConfig, numberOfEntriesToPick, bundleEntries)
};

struct CommerceProduct : Response {
    int64_t productId = 0;
    int32_t applicationId = 0;
    int32_t type = 0;                          // a `CommerceMethods::ProductType`
    std::vector<CommercePrice> prices;         // one for each currency that is accepted
    std::vector<CommercePrice> sellPrices;     // what the player gets for selling it; none: it can't be sold
    std::string name;                          // unique; the game refers to products by it
    OptionalText foreignId;                    // not used by the game
    std::optional<CommercePrice> walletAmount; // the money that a deposit product adds to the wallet
    OptionalText config;                       // a text whose meaning depends on the product
    std::optional<CommerceBundleConfig> bundleConfig;
    VIRTUAL_FIELDS(CommerceProduct, Response, productId, applicationId, type, prices, sellPrices, name, foreignId,
                   walletAmount, config, bundleConfig)

    bool HasAmount() const { return walletAmount.has_value(); }
    int64_t Amount() const { return walletAmount->amount; } // only if `HasAmount`
};

// Not used by the game.
struct CommerceAward {
    OptionalText awardId;
    std::optional<CommercePrice> awardPrice;
    OptionalText name;
    FIELDS(CommerceAward, awardId, awardPrice, name)
};

// Not used by the game.
struct CommerceProductOffer {
    OptionalText campaignKey; // "name:version"
    std::vector<std::string> productNames;
    int32_t availableItems = 0; // for this player
    int64_t offerEnds = 0;      // milliseconds since 1970; -1: never
    int32_t limitedSupply = 0;  // -1: unlimited
    FIELDS(CommerceProductOffer, campaignKey, productNames, availableItems, offerEnds, limitedSupply)

    bool HasEndDate() const { return offerEnds != -1; }
    int64_t GetEndDate() const; // milliseconds, by the device's wall clock
    bool HasAvailableItems() const { return availableItems > 0; }
    bool HasLimitedSupply() const { return limitedSupply != -1; }
    bool HasOfferForProduct(const CommerceProduct& product) const;
    std::string GetCampaignKeyNoVersion() const;
    std::string ToString() const;
};

struct CommerceDetails : CachedResponse {
    std::vector<std::shared_ptr<CommerceProduct>> products;
    std::vector<CommerceAward> awards;
    std::vector<CommerceProductOffer> offers;
    VIRTUAL_FIELDS(CommerceDetails, CachedResponse, products, awards, offers)
    std::string CacheIdentifier() const override { return "commerceDetails"; }

    bool HasOffers() const { return !offers.empty(); }
    bool HasTimeLimitedOffer() const { return GetFurthestOfferEndDate().has_value(); }
    bool HasOfferForProduct(const CommerceProduct& product) const { return GetOfferForProduct(product) != nullptr; }
    const CommerceProductOffer* GetOfferForProduct(const CommerceProduct& product) const; // null if there is none
    // Returns when the last offer ends, or nothing if none ends.
    std::optional<int64_t> GetFurthestOfferEndDate() const;
};

struct CommerceWallet : CachedResponse {
    int64_t userId = 0;
    int32_t applicationId = 0;
    int32_t currency = 0; // as in `CommercePrice`
    int64_t amount = 0;
    int64_t autoRefillTimestamp = 0; // not used by the game
    VIRTUAL_FIELDS(CommerceWallet, CachedResponse, userId, applicationId, currency, amount, autoRefillTimestamp)
    std::string CacheIdentifier() const override { return "CommerceWallet_" + std::to_string(currency); }
    std::string ToString() const;
};

struct CommerceWalletsResponse : CachedResponse {
    std::vector<std::shared_ptr<CommerceWallet>> wallet;
    VIRTUAL_FIELDS(CommerceWalletsResponse, CachedResponse, wallet)
    std::string CacheIdentifier() const override { return "CommerceWalletsResponse"; }
};

struct GetMultipleBalancesResponse : Response {
    std::vector<std::shared_ptr<CommerceWallet>> wallet;
    VIRTUAL_FIELDS(GetMultipleBalancesResponse, Response, wallet)
};

struct ExchangeRate : Response {
    float rate = 0;
    VIRTUAL_FIELDS(ExchangeRate, Response, rate)
};

// A product, and how many pieces of it.
struct ItemWithProduct {
    std::shared_ptr<CommerceProduct> product;
    int32_t count = 0;
    FIELDS(ItemWithProduct, product, count)
};

// What the player owns after a change, and the wallets that have changed.
struct WalletAndInventoryUpdateResponse : Response {
    std::vector<Item> newInventory;
    std::optional<std::vector<std::shared_ptr<CommerceWallet>>> newBalances;
    VIRTUAL_FIELDS(WalletAndInventoryUpdateResponse, Response, newInventory, newBalances)
};

struct CommerceConsumeBundleResponse : WalletAndInventoryUpdateResponse {
    std::vector<ItemWithProduct> awardedProducts;
    VIRTUAL_FIELDS(CommerceConsumeBundleResponse, WalletAndInventoryUpdateResponse, awardedProducts)
};

struct CommerceConsumeProductBatchResponse : WalletAndInventoryUpdateResponse {
    std::vector<std::string> unsuccessfulCommerceRequests; // the names of the products that weren't consumed
    VIRTUAL_FIELDS(CommerceConsumeProductBatchResponse, WalletAndInventoryUpdateResponse, unsuccessfulCommerceRequests)
};

struct Purchase2Response : Response {
    std::shared_ptr<User> user;
    std::vector<std::shared_ptr<CommerceWallet>> wallets;
    VIRTUAL_FIELDS(Purchase2Response, Response, user, wallets)
};

struct PurchaseData {
    std::string productName;
    int32_t noOfProductPurchases = 0;
    FIELDS(PurchaseData, productName, noOfProductPurchases)

    const std::string& ProductName() const { return productName; }
    int32_t NumProductPurchases() const { return noOfProductPurchases; }
};

// Not used by the game.
struct PurchaseHistory : Response {
    bool organicUser = false;
    std::vector<PurchaseData> historicUserPurchases;
    VIRTUAL_FIELDS(PurchaseHistory, Response, organicUser, historicUserPurchases)

    bool IsOrganicUser() const { return organicUser; }
    const std::vector<PurchaseData>& HistoricPurchases() const { return historicUserPurchases; }
    bool HasHistoricPurchases() const { return !historicUserPurchases.empty(); }
};

} // namespace OstrelConnector
