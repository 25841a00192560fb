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

// What the player owns and what can be bought. Changes show at once, and the backend's answer corrects them. Products
// belong to the catalogue, which any answer may replace: keep their names or the pointers, never a plain reference.
class CommerceMethods {
public:
    using Product = std::shared_ptr<const CommerceProduct>;
    using Products = std::vector<Product>;
    using Wallet = std::shared_ptr<const CommerceWallet>;
    template <class TResponse>
    using Receiver = OstrelConnector::RequestReceiver<TResponse>;

    // The ids of `CommerceCurrencyTypes`, as requests name them.
    static constexpr const char* CoinsCurrencyID = "1";
    static constexpr const char* GemsCurrencyID = "10";
    static constexpr const char* DustCurrencyID = "11";

    // `CommerceProduct::type`
    enum ProductType : int32_t {
        ONETIME = 1,
        CONSUMABLE = 2,
        WALLETDEPOSIT = 3,  // coins, gems or dust
        CLIENT_DEFINED = 4, // the game itself applies its effect
        PAYWALL = 5,        // has no meaning in this version of the game, like the next one
        FBCONNECT = 6,
        BUNDLE = 7,
    };

    static void Init();
    static void InitOnLogin(); // asks for the wallets and the catalogue
    static const ::CommerceConfig& CommerceConfig();
    static ::CommerceConfig GetConfig(); // parses the document anew

    // ---- wallets ----

    // 0 until the backend has sent the wallet.
    static int64_t AvailableCoins();
    static int64_t AvailableGems();
    static int64_t AvailableDust();
    static bool CoinWalletAvailable() { return GetCoinWallet() != nullptr; }
    static bool GemsWalletAvailable() { return GetGemWallet() != nullptr; }
    static bool DustWalletAvailable();
    // Null until the backend has sent the wallet.
    static Wallet GetCoinWallet();
    static Wallet GetGemWallet();

    // Ask the backend for the wallet.
    static void UpdateAvailableCoins();
    static void UpdateAvailableGems();
    static void UpdateAvailableDust();

    // Change the shown amount before the backend has confirmed the change.
    static void LocalPredictCoinChange(int64_t amount);
    static void LocalPredictGemChange(int64_t amount);
    static void LocalPredictDustChange(int64_t amount);
    static void UpdateWalletsFromServer(const std::vector<std::shared_ptr<CommerceWallet>>& wallets);

    // Raised with the new wallet, and whether the shown amount should count up or down to the new one.
    using WalletEvent = Event<const CommerceWallet&, bool>;
    static WalletEvent& CoinWalletRefreshedEvent();
    static WalletEvent& GemsWalletRefreshedEvent();
    static WalletEvent& DustWalletRefreshedEvent();
    // Subscribes to `CoinWalletRefreshedEvent`. If there is a wallet, raises the event at once, for all subscribers.
    static void RegisterCoinWalletListener(const Object* owner,
                                           std::function<void(const CommerceWallet&, bool)> listener);

    // Also false if the product has no price in that currency.
    static bool CanAffordProduct(const CommerceProduct& product, std::string_view currency, int64_t amountOfProducts);

    // ---- the catalogue ----

    static Product GetProductWithName(std::string_view name); // null if there is no such product
    static Products GetAllCommerceProducts();
    static Product GetBoosterProduct(std::string_view internalName); // with or without the prefix
    static Product GetBoosterPackProduct();
    static Product GetBoosterPackRepickProduct(int pickIndex); // for another pick from the same pack
    static Products GetAllCoinPackProducts();
    static Products GetAllGemPackProducts();
    static Products GetGemRefillProducts();
    static Products GetLevelUpProducts();
    static Product GetLevelUpProduct();
    static Products GetAllDailyQuestProducts();
    static Product GetDailyChallengeTutorialProduct();
    static Products GetAllInviteFriendBundles();

    static bool CommerceDetailsReceived();   // whether there is a catalogue, also if an earlier run has stored it
    static bool commerceDetailsRecieved();   // whether the backend has sent one in this run
    static void PullCachedCommerceDetails(); // loads the stored catalogue
    static Event<>& OnCommerceDetailsRecieved();
    // Subscribes to `OnCommerceDetailsRecieved`. If there is a catalogue, raises the event at once, for all
    // subscribers.
    static void RegisterCommerceDetailsReadListener(const Object* owner, std::function<void()> listener);

    // ---- buying ----

    // For the parameter `ignoreWalletSync` of the functions below: afterwards, the wallets show what the backend
    // answers.
    static constexpr bool SyncWallets = false;

    // Screens buy through `Purchases` instead, which also changes the shown balance. Receivers may be empty, and so may
    // memos: see `Advance`.
    static void PurchaseProduct2(const CommerceProduct& product, std::string_view currency,
                                 Receiver<OstrelConnector::Purchase2Response> receiver, bool ignoreWalletSync,
                                 OstrelConnector::Memo memo = {});
    // Unlike `PurchaseProduct2`, doesn't raise `OnProductPurchased`, and starts no unlimited energy.
    static void PurchaseProductMultiple(const CommerceProduct& product, std::string_view currency,
                                        int32_t numberOfProducts, Receiver<OstrelConnector::Purchase2Response> receiver,
                                        bool ignoreWalletSync, OstrelConnector::Memo memo = {});
    static Event<const CommerceProduct&>& OnProductPurchased();

    // Both buy a bundle and open it. For a booster bundle, the backend leaves out the last cards that the player got.
    static void PurchaseAndConsumeBoosterBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                       Receiver<CommerceConsumeBundleResponse> receiver,
                                                       bool ignoreWalletSync, OstrelConnector::Memo memo = {});
    static void PurchaseAndConsumeBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                Receiver<CommerceConsumeBundleResponse> receiver, bool ignoreWalletSync,
                                                OstrelConnector::Memo memo = {});
    // Opens a bundle that the player owns already.
    static void ConsumeBundleProduct(const CommerceProduct& product, Receiver<CommerceConsumeBundleResponse> receiver);

    // ---- selling ----

    // Sells copies of a product. Does nothing if the product has no sell prices, and doesn't call the receiver then.
    static void ConsumeProduct(const CommerceProduct& product, int32_t amountToConsume, int32_t currency,
                               Receiver<OstrelConnector::WalletAndInventoryUpdateResponse> receiver);
    // Sells several products. Shows the expected result at once, and then what the backend answers: it may have sold
    // some and refused others.
    static void ConsumeProductBatch(std::vector<OstrelConnector::RequestConsumeProduct> products,
                                    Receiver<OstrelConnector::CommerceConsumeProductBatchResponse> receiver);
    // Raised when a `ConsumeProduct` begins, and when it has been answered.
    static Event<>& OnRequestConsumeProduct();

    // ---- changes that are shown before the backend has answered ----

    // Removes sold copies from the inventory; adds them if the amount is negative.
    static void LocalPredictionSellItem(const CommerceProduct& product, int32_t amountToConsume);
    // Adds each price to its wallet, `amount` times. To pay a price, pass a negative amount.
    static void LocalPredictionOfCurrency(const std::vector<CommercePrice>& prices, int64_t amount);
    // Adds the currency that the product brings. For a bundle, adds what each of its entries brings.
    static void LocalPredictionOfCurrency(const CommerceProduct& product, int64_t amount = 1);
    // The same, but for a bundle adds only what it brings itself.
    static void PredictCurrencyChange(const CommerceProduct& product, int64_t amount = 1);
    static void LocalPredictionOfInventory(const CommerceProduct& productToAdd);
    // Shows what the backend has answered.
    static void SyncWalletAndInventory(const OstrelConnector::WalletAndInventoryUpdateResponse& wallet);

    // ---- effects of products ----

    // Marks a card as new if the player had none of it before. `newCopies` says how many of the copies in the inventory
    // have just been added. Returns whether the card was marked.
    static bool AddToNewlyUnlocked(const CommerceProduct& product, int32_t newCopies = 0);
    // Adds a card to those that the player got last. Returns whether the caller has to save the player's document.
    static bool AddToPurchaseHistory(const CommerceProduct& product);
    // The currencies that a purchase may change. The backend answers with their wallets.
    static std::vector<int32_t> GetCurrencyIdsToGet(const CommerceProduct& product);
    static void AutoOpenBundles(); // opens rewards that the player owns, but hasn't opened
    static void BuyStartBoostersIfNewUser();

    static void PurchaseAddFree(const CommerceProduct& product); // turns advertising off, for a while or for ever
    static void CheckAdsFree();                                  // redeems owned products that turn advertising off
    static bool IsUnlimitedEnergyProduct(const CommerceProduct& product);
    static void PurchaseUnlimitedEnergy(const CommerceProduct& product);
    static void CheckAddEnergy(); // adds owned energy products to the player's energy, and uses them up
};
