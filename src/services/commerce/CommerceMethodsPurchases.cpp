/*
 * Sends purchases, sales and bundle openings to the backend as queued requests, and applies each
 * answer to the player's wallets, inventory and state. An answer to a request from this run
 * arrives in the lambda that was queued with it, which updates the game's data before it calls the
 * receiver. An answer to a purchase from an earlier run has no receiver, so the handlers set up in
 * `ListenToStoredPurchases` work from the stored request alone. Purchases here change nothing
 * until the reply comes, while sales are shown at once and undone on refusal. The two events in
 * `s_state` tell the rest of the game.
 */
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/boosters/BoosterHelper.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/CommerceStore.h"
#include "services/commerce/Purchases.h"
#include "services/player/UserMethods.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

struct State {
    Event<const CommerceProduct&> onProductPurchased;
    Event<> onRequestConsumeProduct;
};
// The `const` covers only the holder: access through `->` gives a `State` that can be changed, so
// the events can be raised and handed out.
const WorldValue<State> s_state;

// Replaces the player's inventory by the one in the reply. If the reply has none, adds the product to the inventory,
// but only if `isItem` is set: a deposit of coins, for example, isn't an item.
void AdoptInventory(const Purchase2Response& reply, const CommerceProduct& product, bool isItem)
{
    // The cast gives null both for a reply without a user and for a user of another type. Either
    // way the `else` branch below decides.
    const auto user = std::dynamic_pointer_cast<SessionUser>(reply.user);
    const auto player = UserMethods::Player();
    if (user && user->inventory && player) {
        player->inventory = user->inventory;
        UserMethods::PersistPlayer(player);
    } else if (isItem) {
        UserMethods::AddLocallyToInventory(product.name);
    }
}

// Does what the product is for, if that is up to the game: turns advertising off, or makes energy unlimited.
void ApplyProduct(const CommerceProduct& product)
{
    // The two checks are independent, so a product that does both gets both effects.
    if (CommerceMethods::IsUnlimitedEnergyProduct(product)) CommerceMethods::PurchaseUnlimitedEnergy(product);
    if (CommerceHelper::IsProductGivingAdsFree(product)) CommerceMethods::PurchaseAddFree(product);
}

// Adds the contents of an opened bundle to what the player owns.
void ApplyBundle(const CommerceConsumeBundleResponse& reply)
{
    // `|=` evaluates its right side even if the flag is set already. With `||`, the cards after
    // the first change would never be added.
    bool hasChanged = false;
    // A card is new if the inventory lacks it, so this comes before `SyncWalletAndInventory`.
    for (const ItemWithProduct& item : reply.awardedProducts)
        if (item.product) hasChanged |= CommerceMethods::AddToNewlyUnlocked(*item.product);
    for (const ItemWithProduct& item : reply.awardedProducts)
        if (item.product) hasChanged |= CommerceMethods::AddToPurchaseHistory(*item.product);
    CommerceMethods::SyncWalletAndInventory(reply);
    // One update covers both loops above, and it is left out if neither of them changed anything.
    if (hasChanged) UserMethods::UpdatePlayerState();
    // The condition lets only unlimited energy through: an awarded product that merely turns
    // advertising off isn't applied here.
    for (const ItemWithProduct& item : reply.awardedProducts)
        if (item.product && CommerceMethods::IsUnlimitedEnergyProduct(*item.product)) ApplyProduct(*item.product);
    CommerceMethods::CheckAddEnergy();
}

// Serves both the request that buys and opens a bundle and the one that opens an owned bundle, as
// the same response type answers both. The bundle is applied before the receiver runs, so the
// receiver already finds the new wallets and inventory. On refusal, it gets a null reply and the
// error.
template <class TRequest>
void QueueBundle(TRequest request, CommerceMethods::Receiver<CommerceConsumeBundleResponse> receiver)
{
    Methods::QueueExecutor()->QueueRequest(std::move(request),
                                           [receiver = std::move(receiver)](const auto& reply, const auto& error) {
                                               if (reply) ApplyBundle(*reply);
                                               if (receiver) receiver(reply, error);
                                           });
}

// Raises `OnProductPurchased` as well as calling the receiver: the screen that asked may be gone when the answer comes.
void QueueBundlePurchase(RequestPurchaseAndConsumeBundleProduct request,
                         CommerceMethods::Receiver<CommerceConsumeBundleResponse> receiver)
{
    // Copied before the request is moved away on the next line. The lambda needs a product of its
    // own, since it runs after this function has returned.
    const CommerceProduct product = request.product;
    QueueBundle(std::move(request), [product, receiver = std::move(receiver)](const auto& reply, const auto& error) {
        if (receiver) receiver(reply, error);
        // Raised last, after `ApplyBundle` and the receiver, and not at all on refusal.
        if (reply) s_state->onProductPurchased(product);
    });
}

// Here `ignoreWalletSync` acts only through the request, by leaving `currencies` unset.
// `ApplyBundle` doesn't know the flag and syncs whatever the reply holds. `PurchaseProduct2` does
// it the other way round: it always asks for the currencies and skips the wallets in the reply.
RequestPurchaseAndConsumeBundleProduct MakeBundleRequest(const CommerceProduct& product, std::string_view currency,
                                                         bool ignoreWalletSync, Memo memo)
{
    RequestPurchaseAndConsumeBundleProduct request;
    request.memo = std::move(memo);
    request.product = product;
    request.currency = currency;
    if (!ignoreWalletSync) request.currencies = CommerceMethods::GetCurrencyIdsToGet(product);
    return request;
}

} // namespace

void CommerceStore::ListenToStoredPurchases()
{
    // The handlers capture nothing: product, currency, memo and number all come from the stored
    // request.
    Methods::QueueExecutor()->ListenToStoredRequests<RequestPurchase2>(
        [](const RequestPurchase2& request, const std::shared_ptr<Purchase2Response>& reply,
           const std::shared_ptr<Error>& refusal) {
            // A refused purchase ends here, without an event. The memo and the currency are what
            // is left to tell what the purchase was about.
            if (!reply) return Purchases::OnStoredRefusal(request.memo, request.currency, refusal);
            // The inventory that came with the login may have the bought item already. The wallets may still be those
            // from before the purchase.
            const CommerceProduct& product = request.product;
            CommerceMethods::UpdateWalletsFromServer(reply->wallets);
            const bool isItem = product.type == CommerceMethods::ONETIME || product.type == CommerceMethods::CONSUMABLE;
            // If the reply has no inventory and the player owns the product already, nothing is
            // added, so the item isn't counted twice. An inventory in the reply is still adopted.
            AdoptInventory(*reply, product, isItem && !CommerceHelper::IsUserOwningProduct(product.name));
            // `PurchaseProduct2` doesn't set the number, while `PurchaseProductMultiple` does: a
            // stored 0 counts as 1, and a stored 5 stays 5.
            CommerceMethods::AddToNewlyUnlocked(product, std::max(request.numberOfProducts, 1)); // 0 stands for 1
            ApplyProduct(product);
            s_state->onProductPurchased(product);
        });
    Methods::QueueExecutor()->ListenToStoredRequests<RequestPurchaseAndConsumeBundleProduct>(
        [](const auto& request, const std::shared_ptr<CommerceConsumeBundleResponse>& reply,
           const std::shared_ptr<Error>& refusal) {
            if (!reply) return Purchases::OnStoredRefusal(request.memo, request.currency, refusal);
            // Does the same as for a bundle bought in this run, so the two paths stay alike if
            // `ApplyBundle` changes.
            ApplyBundle(*reply);
            s_state->onProductPurchased(request.product);
        });
}

Event<const CommerceProduct&>& CommerceMethods::OnProductPurchased() { return s_state->onProductPurchased; }
Event<>& CommerceMethods::OnRequestConsumeProduct() { return s_state->onRequestConsumeProduct; }

// Lists the currencies whose wallets the reply should bring: those the product can be paid with,
// and the one it pays out. A currency can appear more than once: prices in 1 and 2 with a payout
// in 3 give 1, 3, 2, 3. Without prices the list is empty.
std::vector<int32_t> CommerceMethods::GetCurrencyIdsToGet(const CommerceProduct& product)
{
    std::vector<int32_t> currencies;
    for (const CommercePrice& price : product.prices) {
        currencies.push_back(price.currency);
        if (product.walletAmount) currencies.push_back(product.walletAmount->currency);
    }
    return currencies;
}

void CommerceMethods::PurchaseProduct2(const CommerceProduct& product, std::string_view currency,
                                       Receiver<Purchase2Response> receiver, bool ignoreWalletSync, Memo memo)
{
    RequestPurchase2 request;
    request.memo = std::move(memo);
    request.product = product;
    request.currency = currency;
    request.currencies = GetCurrencyIdsToGet(product);
    // `[=]` copies the product, though the parameter is a reference, so the lambda can outlive the
    // caller's object. `currency` isn't captured as the lambda doesn't use it. It is only a view,
    // so a use in there would need a string made beforehand.
    Methods::QueueExecutor()->QueueRequest(
        std::move(request), [=, receiver = std::move(receiver)](const std::shared_ptr<Purchase2Response>& reply,
                                                                const std::shared_ptr<Error>& error) {
            if (reply) {
                // The wallets were asked for in any case; the flag only decides whether they are
                // taken over.
                if (!ignoreWalletSync) UpdateWalletsFromServer(reply->wallets);
                AddToNewlyUnlocked(product); // first, since a card is new only while the inventory lacks it
                AdoptInventory(*reply, product, product.type == ONETIME || product.type == CONSUMABLE);
                if (IsUnlimitedEnergyProduct(product)) PurchaseUnlimitedEnergy(product);
            }
            // Called on refusal, too, which is why the check for a missing reply comes after it
            // and not before.
            if (receiver) receiver(reply, error);
            if (!reply) return;
            if (CommerceHelper::IsProductGivingAdsFree(product)) PurchaseAddFree(product);
            // Comes last, so listeners find wallets, inventory, energy and advertising already up
            // to date.
            s_state->onProductPurchased(product);
        });
}

// Unlike `PurchaseProduct2`, doesn't raise `OnProductPurchased`, and starts no unlimited energy.
void CommerceMethods::PurchaseProductMultiple(const CommerceProduct& product, std::string_view currency,
                                              int32_t numberOfProducts, Receiver<Purchase2Response> receiver,
                                              bool ignoreWalletSync, Memo memo)
{
    // Returns without calling the receiver, so a caller must not wait for an answer to such a
    // request.
    if (numberOfProducts <= 0) return; // the backend takes 0 for 1
    RequestPurchase2 request;
    request.memo = std::move(memo);
    request.product = product;
    request.currency = currency;
    // Asks only for the currency that is paid with, not for those of all prices as
    // `GetCurrencyIdsToGet` does. The id comes as text and is sent as a number; text that isn't a
    // number becomes 0.
    request.currencies = {ReadJson<int32_t>(currency).value_or(0)};
    if (product.walletAmount) request.currencies->push_back(product.walletAmount->currency);
    request.numberOfProducts = numberOfProducts;
    Methods::QueueExecutor()->QueueRequest(
        std::move(request), [=, receiver = std::move(receiver)](const std::shared_ptr<Purchase2Response>& reply,
                                                                const std::shared_ptr<Error>& error) {
            if (reply) {
                if (!ignoreWalletSync) UpdateWalletsFromServer(reply->wallets);
                AddToNewlyUnlocked(product); // first, since a card is new only while the inventory lacks it
                // Whether the product is an item is told here by the prefix of its name, not by
                // its type as in `PurchaseProduct2`.
                AdoptInventory(*reply, product, product.name.starts_with(CommerceConfig().BoosterPrefix));
            }
            if (receiver) receiver(reply, error);
            if (reply && CommerceHelper::IsProductGivingAdsFree(product)) PurchaseAddFree(product);
        });
}

// Differs from `PurchaseAndConsumeBundleProduct` only in the blacklist.
void CommerceMethods::PurchaseAndConsumeBoosterBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                             Receiver<CommerceConsumeBundleResponse> receiver,
                                                             bool ignoreWalletSync, Memo memo)
{
    auto request = MakeBundleRequest(product, currency, ignoreWalletSync, std::move(memo));
    request.productBlacklist = UserMethods::PlayerState().LastPurchasedBoosters; // not the same cards again
    QueueBundlePurchase(std::move(request), std::move(receiver));
}

void CommerceMethods::PurchaseAndConsumeBundleProduct(const CommerceProduct& product, std::string_view currency,
                                                      Receiver<CommerceConsumeBundleResponse> receiver,
                                                      bool ignoreWalletSync, Memo memo)
{
    QueueBundlePurchase(MakeBundleRequest(product, currency, ignoreWalletSync, std::move(memo)), std::move(receiver));
}

// Opens a bundle that the player owns already. Nothing is bought, so `OnProductPurchased` isn't
// raised. The receiver may be null.
void CommerceMethods::ConsumeBundleProduct(const CommerceProduct& product,
                                           Receiver<CommerceConsumeBundleResponse> receiver)
{
    RequestConsumeBundleProduct request;
    request.productName = product.name;
    QueueBundle(std::move(request), std::move(receiver));
}

// Removes the sold copies from the inventory at once, so that they can't be sold again before the backend has answered.
void CommerceMethods::ConsumeProduct(const CommerceProduct& product, int32_t amountToConsume, int32_t currency,
                                     Receiver<WalletAndInventoryUpdateResponse> receiver)
{
    // A product without a sell price can't be sold. Neither the receiver nor the event is called
    // in this case.
    if (product.sellPrices.empty() || amountToConsume <= 0) return;
    RequestConsumeProduct request;
    request.productName = product.name;
    request.numberOfProducts = amountToConsume;
    request.currency = currency;
    Methods::QueueExecutor()->QueueRequest(
        std::move(request),
        [product, amountToConsume, receiver = std::move(receiver)](const auto& reply, const auto& error) {
            if (reply)
                SyncWalletAndInventory(*reply);
            else
                LocalPredictionSellItem(product, -amountToConsume); // returns the copies
            if (receiver) receiver(reply, error);
            OnRequestConsumeProduct()();
        });
    LocalPredictionSellItem(product, amountToConsume);
    // Raised twice for each sale: here for the prediction, and again above once the answer has
    // been applied.
    OnRequestConsumeProduct()();
}

void CommerceMethods::ConsumeProductBatch(std::vector<RequestConsumeProduct> products,
                                          Receiver<CommerceConsumeProductBatchResponse> receiver)
{
    RequestConsumeProductBatch request;
    // Copied, not moved, because `predict` takes over the vector next.
    request.commerceRequests = products;
    // Shows the expected result if `sign` is 1, and undoes that if it is -1.
    const auto predict = [products = std::move(products)](int32_t sign) {
        // For 2 copies with a sell price of 50, a `sign` of 1 takes 2 copies and adds 100 to the
        // wallet, and -1 returns the copies and takes the 100 back. Sales of products that the
        // catalogue lacks are passed over and show no change before the reply.
        for (const RequestConsumeProduct& sale : products)
            if (const Product product = GetProductWithName(sale.productName)) {
                LocalPredictionSellItem(*product, sign * sale.numberOfProducts);
                LocalPredictionOfCurrency(product->sellPrices, sign * sale.numberOfProducts);
            }
    };
    Methods::QueueExecutor()->QueueRequest(
        std::move(request), [predict, receiver = std::move(receiver)](const auto& reply, const auto& error) {
            if (reply)
                SyncWalletAndInventory(*reply);
            else
                predict(-1);
            if (receiver) receiver(reply, error);
        });
    predict(1);
}

// Opens the owned bundles that the game gives as rewards.
void CommerceMethods::AutoOpenBundles()
{
    const auto player = UserMethods::Player();
    if (!player || !player->inventory) return;
    // The leading `::` picks the type, because inside this class the plain name finds the function
    // `CommerceConfig`.
    const ::CommerceConfig& config = CommerceConfig();
    const std::string* const prefixes[] = {
        &config.SmallRandomCardPrefix,   &config.BigRandomCardPrefix,    &config.DailyQuestPrefix,
        &config.DailyTutorialQuest,      &config.TournamenBundlesPrefix, &config.TournamentRareCardPrefix,
        &config.DailyTutorialQuestFinal,
    };
    for (const Item& item : *player->inventory) {
        if (std::ranges::none_of(prefixes, [&](const std::string* prefix) { return item.name.starts_with(*prefix); }))
            continue;
        const Product product = GetProductWithName(item.name);
        // A matching name isn't enough: the catalogue must know the product, and as a bundle. No
        // receiver is needed, since `QueueBundle` applies the contents itself.
        if (product && product->type == BUNDLE) ConsumeBundleProduct(*product, nullptr);
    }
}

// Goes by ownership alone: whichever start booster the player lacks is bought, each with a request
// of its own. Boosters that the catalogue lacks or that have no price are skipped.
void CommerceMethods::BuyStartBoostersIfNewUser()
{
    for (const std::string& name : CommerceConfig().StartBoosters) {
        if (BoosterHelper::IsUserOwningBooster(name)) continue;
        const Product product = GetBoosterProduct(name);
        if (!product || product->prices.empty()) continue;
        Debug::Log("Buy start boosters" + name);
        // Pays in the currency of the first price, so the order of the prices matters here.
        PurchaseProduct2(*product, product->prices.front().GetCurrencyId(), nullptr, SyncWallets);
    }
}
