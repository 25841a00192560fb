#pragma once

#include "connector/Commerce.h"
#include "connector/CommerceRequests.h"
#include "platform/objects/Event.h"
#include "services/commerce/CommerceConfig.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

using OstrelConnector::CommerceConsumeBundleResponse;
using OstrelConnector::CommercePrice;
using OstrelConnector::CommerceProduct;
using OstrelConnector::CommerceWallet;
using OstrelConnector::ItemWithProduct;

// What the player has and what can be bought. Changes show at once, and the backend's answer corrects them. Products
// belong to the catalogue, which any answer may renew: keep their names or the pointers, never a plain reference.
class CommerceMethods {
public:
    using Product = std::shared_ptr<const CommerceProduct>;
    using Products = std::vector<Product>;
    using Wallet = std::shared_ptr<const CommerceWallet>;
    template <class TResponse>
    using Receiver = OstrelConnector::RequestReceiver<TResponse>;

    // Currencies, as requests and comparisons name them.
    static constexpr const char* CoinsCurrencyID = "1";
    static constexpr const char* GemsCurrencyID = "10";
    static constexpr const char* DustCurrencyID = "11";

    // `CommerceProduct::type`
    enum ProductType : int32_t {
        ONETIME = 1,
        CONSUMABLE = 2,
        WALLETDEPOSIT = 3,
        CLIENT_DEFINED = 4, // the game itself applies its effect
        PAYWALL = 5,
        FBCONNECT = 6,
        BUNDLE = 7,
    };

    static void Init();
    static void InitOnLogin();
    static const ::CommerceConfig& CommerceConfig();
    static ::CommerceConfig GetConfig();

    // ---- wallets ----

    static int64_t AvailableCoins(); // 0 while the wallet isn't there
    static int64_t AvailableGems();
    static int64_t AvailableDust();
    static bool CoinWalletAvailable() { return GetCoinWallet() != nullptr; }
    static bool GemsWalletAvailable() { return GetGemWallet() != nullptr; }
    static bool DustWalletAvailable();
    static Wallet GetCoinWallet(); // null until the backend has sent the first one
    static Wallet GetGemWallet();

    // These ask the backend for a wallet.
    static void UpdateAvailableCoins();
    static void UpdateAvailableGems();
    static void UpdateAvailableDust();

    // These show a change before the backend has confirmed it.
    static void LocalPredictCoinChange(int64_t amount);
    static void LocalPredictGemChange(int64_t amount);
    static void LocalPredictDustChange(int64_t amount);
    static void UpdateWalletsFromServer(const std::vector<std::shared_ptr<CommerceWallet>>& wallets);

    // With the new wallet, and whether the shown amount should count up or down to it.
    using WalletEvent = Event<const CommerceWallet&, bool>;
    static WalletEvent& CoinWalletRefreshedEvent();
    static WalletEvent& GemsWalletRefreshedEvent();
    static WalletEvent& DustWalletRefreshedEvent();
    // Subscribes, and raises the event for all if the wallet is there.
    static void RegisterCoinWalletListener(const Object* owner,
                                           std::function<void(const CommerceWallet&, bool)> listener);

    // False without a price in that currency.
    static bool CanAffordProduct(const CommerceProduct& product, std::string_view currency, int64_t amountOfProducts);

    // ---- the catalogue ----

    static Product GetProductWithName(std::string_view name); // null for an unknown one
    static Products GetAllCommerceProducts();
    static Product GetBoosterProduct(std::string_view internalName); // with or without the prefix
    static Product GetBoosterPackProduct();
    static Product GetBoosterPackRepickProduct(int pickIndex);
    static Products GetAllCoinPackProducts();
    static Products GetAllGemPackProducts();
    static Products GetGemRefillProducts();
    static Products GetLevelUpProducts();
    static Product GetLevelUpProduct();
    static Products GetAllDailyQuestProducts();
    static Product GetDailyChallengeTutorialProduct();
    static Products GetAllInviteFriendBundles();

    static bool CommerceDetailsReceived(); // whether any product is known
    static bool commerceDetailsRecieved(); // whether the backend has sent them in this run
    static void PullCachedCommerceDetails();
    static Event<>& OnCommerceDetailsRecieved();
    // Subscribes, and raises the event for all if products are known.
    static void RegisterCommerceDetailsReadListener(const Object* owner, std::function<void()> listener);

    // ---- buying ----

    // Callers deduct the price from the shown wallet first. With `ignoreWalletSync` the answer doesn't change the
    // wallets. Receivers may be empty, and so may memos (`Advance.h`).
    static void PurchaseProduct2(const CommerceProduct& product, std::string_view currency,
                                 Receiver<OstrelConnector::Purchase2Response> receiver, bool ignoreWalletSync,
                                 OstrelConnector::Memo memo = {});
    static void PurchaseProductMultiple(const CommerceProduct& product, std::string_view currency,
                                        int32_t numberOfProducts, Receiver<OstrelConnector::Purchase2Response> receiver,
                                        bool ignoreWalletSync, OstrelConnector::Memo memo = {});
    static Event<const CommerceProduct&>& OnProductPurchased();

    // Both buy a bundle and open it. The first never gives one of the last cards that the player got.
    static void PurchaseAndConsumeBoosterBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                       Receiver<CommerceConsumeBundleResponse> receiver,
                                                       bool ignoreWalletSync, OstrelConnector::Memo memo = {});
    static void PurchaseAndConsumeBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                Receiver<CommerceConsumeBundleResponse> receiver, bool ignoreWalletSync,
                                                OstrelConnector::Memo memo = {});
    // Opens a bundle that the player owns.
    static void ConsumeBundleProduct(const CommerceProduct& product, Receiver<CommerceConsumeBundleResponse> receiver);

    // ---- selling ----

    // Nothing happens to a product without sell prices: the receiver isn't called either.
    static void ConsumeProduct(const CommerceProduct& product, int32_t amountToConsume, int32_t currency,
                               Receiver<OstrelConnector::WalletAndInventoryUpdateResponse> receiver);
    // Shows the result at once. What the answer says counts: some may have been sold and others not.
    static void ConsumeProductBatch(std::vector<OstrelConnector::RequestConsumeProduct> products,
                                    Receiver<OstrelConnector::CommerceConsumeProductBatchResponse> receiver);
    // A single sale has begun or ended.
    static Event<>& OnRequestConsumeProduct();

    // ---- what is shown before the backend has answered ----

    static void LocalPredictionSellItem(const CommerceProduct& product, int32_t amountToConsume);
    static void LocalPredictionOfCurrency(const std::vector<CommercePrice>& prices, int64_t amount);
    // Adds the currency that the product brings or, for a bundle, each of its entries.
    static void LocalPredictionOfCurrency(const CommerceProduct& product, int64_t amount = 1);
    static void PredictCurrencyChange(const CommerceProduct& product, int64_t amount = 1);
    static void LocalPredictionOfInventory(const CommerceProduct& productToAdd);
    static void SyncWalletAndInventory(const OstrelConnector::WalletAndInventoryUpdateResponse& wallet);

    // ---- what products do ----

    // Marks a card as new if the player had none before. `copiesThatCame` are new copies that the inventory already
    // counts. Returns whether it was marked.
    static bool AddToNewlyUnlocked(const CommerceProduct& product, int32_t copiesThatCame = 0);
    static bool AddToPurchaseHistory(const CommerceProduct& product); // the caller saves the player's document
    static std::vector<int32_t> GetCurrencyIdsToGet(const CommerceProduct& product);
    static void AutoOpenBundles();
    static void BuyStartBoostersIfNewUser();

    static void PurchaseAddFree(const CommerceProduct& product); // no advertising for a while
    static void CheckAdsFree();                                  // owned products of that kind take effect
    static bool IsUnlimitedEnergyProduct(const CommerceProduct& product);
    static void PurchaseUnlimitedEnergy(const CommerceProduct& product);
    static void CheckAddEnergy(); // owned energy goes into the bar
};
