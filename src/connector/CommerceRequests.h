/*
 * Declares the requests for reading what is on sale, reading wallets, buying products and
 * consuming them. Each one names its reply type and its address at the backend. Replies to
 * purchases and to consumption can bring the changed wallets along, so that no separate balance
 * request is needed for those. Single currencies are sent as text in some requests and as numbers
 * in others, so check the field's type before filling it in.
 */
#pragma once

#include "connector/Commerce.h"

namespace OstrelConnector {

// The game leaves `level`, `purchaseIntent` and `campaignKey` empty.
struct RequestPurchase2 : Request<Purchase2Response> {
    // Persisted for the same reason as `RequestPurchaseAndConsumeBundleProduct`: closing the game
    // must not lose the request.
    static constexpr APIAttribute Api = {
        .uri = "commerce/purchase2",
        .description = "Should be called whenever we buy something so the server can verify and save it to the user.",
        .persisted = true};
    // The whole product is sent here, whereas the requests that consume one send only its name.
    CommerceProduct product;
    // A text, as `CommercePrice::GetCurrencyId` returns it: "10" for gems.
    std::string currency;                           // in which the player pays
    // Numbers, unlike `currency`. A player who buys coins with gems changes two wallets, so the
    // list has to be {1, 10} for both to come back.
    std::optional<std::vector<int32_t>> currencies; // whose wallets the reply brings
    int32_t level = 0;
    OptionalText purchaseIntent;
    OptionalText campaignKey;
    // Because of this, a purchase of no pieces can't be expressed: a caller whose computed count
    // is 0 must not send the request.
    int32_t numberOfProducts = 0; // 0 counts as 1
    REQUEST_FIELDS(RequestPurchase2, Request, product, currency, currencies, level, purchaseIntent, campaignKey,
                   numberOfProducts)
};

struct RequestCommerceDetails : Request<CommerceDetails> {
    static constexpr APIAttribute Api = {.uri = "commerce/readDetails",
                                         .description = "Gets the available products from the server."};
    OptionalText currency; // the game never sets it
    REQUEST_FIELDS(RequestCommerceDetails, Request, currency)
};

// Each currency's wallet has a cache identifier of its own, such as "CommerceWallet_10" for gems.
struct RequestGetBalance : Request<CommerceWallet> {
    static constexpr APIAttribute Api = {.uri = "commerce/getBalance",
                                         .description = "Get the logged in user's wallet for the chosen currency."};
    std::string currency;
    int32_t localAmount = 0; // not used by the game
    REQUEST_FIELDS(RequestGetBalance, Request, currency, localAmount)
};

// The reply as a whole has no cache identifier, unlike the wallets in it.
struct RequestGetMultipleBalances : Request<GetMultipleBalancesResponse> {
    static constexpr APIAttribute Api = {.uri = "commerce/getMultipleBalances",
                                         .description = "Get multiple wallets for the  logged in user."};
    std::vector<int32_t> currencies;
    REQUEST_FIELDS(RequestGetMultipleBalances, Request, currencies)
};

// Not used by the game.
struct RequestExchangeRate : Request<ExchangeRate> {
    static constexpr APIAttribute Api = {.uri = "commerce/exchangeRate",
                                         .description = "returns exchange rate for currency"};
    OptionalText purchaseCurrency;
    REQUEST_FIELDS(RequestExchangeRate, Request, purchaseCurrency)
};

// `newBalances` in the reply is optional, so test it before reading it.
struct RequestConsumeProduct : Request<WalletAndInventoryUpdateResponse> {
    static constexpr APIAttribute Api = {
        .uri = "commerce/consumeProduct",
        .description = "Consumed a product that the user owns. If the product have a sell price it can be requested to "
                       "be consumed for currency"};
    std::string productName;
    int32_t numberOfProducts = 0; // 0 counts as 1
    // To sell the product, set this to the currency of one of its `sellPrices`, such as 11 for
    // dust. The default 0 is none of the known currencies.
    int32_t currency = 0;         // in which the player is paid
    REQUEST_FIELDS(RequestConsumeProduct, Request, productName, numberOfProducts, currency)
};

struct RequestConsumeProductBatch : Request<CommerceConsumeProductBatchResponse> {
    static constexpr APIAttribute Api = {
        .uri = "commerce/consumeProductBatch",
        .description = "Sends multiple consumeProduct request at once. THIS REQUEST DOES NOT GUARANTEE THAT THE "
                       "REQUEST IS TRANSACTIONAL.IF ONE REQUEST FAILS (THIS REQUEST WILL RETURN ERROR) THEN SOME "
                       "REQUEST MIGHT HAVE BEEN EXECUTED WHILE SOME HAVE NOT."};
    // Each entry has its own count and currency. The reply lists failures by product name only, so
    // two entries for the same product can't be told apart there. After an error some entries may
    // already have taken effect, and sending the same batch again could consume those products
    // twice.
    std::vector<RequestConsumeProduct> commerceRequests;
    REQUEST_FIELDS(RequestConsumeProductBatch, Request, commerceRequests)
};

// When the bundle picks its entries at random, the client learns from `awardedProducts` in the
// reply which ones were drawn.
struct RequestConsumeBundleProduct : Request<CommerceConsumeBundleResponse> {
    static constexpr APIAttribute Api = {.uri = "commerce/consumeBundleProduct",
                                         .description = "Consumed a bundle product that the user owns."};
    std::string productName;
    std::optional<std::vector<std::string>> productBlacklist; // products that the bundle must not award
    REQUEST_FIELDS(RequestConsumeBundleProduct, Request, productName, productBlacklist)
};

// Does the work of `RequestPurchase2` and `RequestConsumeBundleProduct` in one step, so the game
// can't be closed between paying and opening. The reply is that of consuming: the wallets are in
// `newBalances`, and there is no user.
struct RequestPurchaseAndConsumeBundleProduct : Request<CommerceConsumeBundleResponse> {
    static constexpr APIAttribute Api = {.uri = "commerce/purchaseAndConsumeBundleProduct",
                                         .description = "Purchase and consume a bundle product.",
                                         .persisted = true}; // else closing the game could lose a claimed prize
    CommerceProduct product;
    std::string currency;
    std::optional<std::vector<int32_t>> currencies; // whose wallets the reply brings
    int32_t level = 0;
    OptionalText purchaseIntent;
    OptionalText campaignKey;
    int32_t numberOfProducts = 0;                             // 0 counts as 1
    std::optional<std::vector<std::string>> productBlacklist; // products that the bundle must not award
    REQUEST_FIELDS(RequestPurchaseAndConsumeBundleProduct, Request, product, currency, currencies, level,
                   purchaseIntent, campaignKey, numberOfProducts, productBlacklist)
};

// Not used by the game.
struct SyncWalletsRequest : Request<CommerceWallet> {
    static constexpr APIAttribute Api = {.uri = "commerce/syncWallets",
                                         .description =
                                             "SyncSourceUserId should be DeviceUserId, UserId should be FacebookUserId",
                                         .persisted = true};
    std::optional<int64_t> syncSourceUserId;
    REQUEST_FIELDS(SyncWalletsRequest, Request, syncSourceUserId)
};

// Needs no fields, and its address lies under "crosspromo", not under "commerce" like the others.
struct RequestPurchaseHistory : Request<PurchaseHistory> {
    static constexpr APIAttribute Api = {.uri = "crosspromo/purchaseHistory",
                                         .description = "Retrieves purchase history for a player"};
    REQUEST_FIELDS(RequestPurchaseHistory, Request)
};

} // namespace OstrelConnector
