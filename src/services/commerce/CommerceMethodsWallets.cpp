/*
 * Keeps the last known wallets for coins, gems and dust, and tells listeners when one changes.
 * Replies from the backend and local predictions both end in `OwnWallet::Update`, which stores the
 * wallet and raises its event. A prediction changes the amount ahead of the backend, and the next
 * wallet from there replaces it as a whole. `LoadWallets` fills in the stored wallets without
 * raising events.
 */
#include "platform/objects/WorldValue.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/CommerceStore.h"

#include <algorithm>
#include <array>

using namespace OstrelConnector;

namespace {

constexpr bool CountToAmount = true; // the second argument of `WalletEvent`
constexpr bool ShowAtOnce = false;

// The player's wallet for one currency. `wallet` is null until the backend has sent it for the first time.
struct OwnWallet {
    const char* currency;
    const char* storageKey;
    std::shared_ptr<CommerceWallet> wallet;
    CommerceMethods::WalletEvent refreshed;

    // An unknown wallet counts as 0, so 0 alone doesn't tell whether the player is out of money or
    // the wallet hasn't come yet.
    int64_t Amount() const { return wallet ? wallet->amount : 0; }
    // `newest` must not be null, as it is dereferenced for the event. It is passed by value, so
    // `Predict` can hand in the member itself. The member is set before the event is raised, so
    // listeners that ask for the amount get the new one.
    void Update(std::shared_ptr<CommerceWallet> newest, bool animate)
    {
        wallet = std::move(newest);
        Methods::Persistence()->Put(storageKey, wallet);
        refreshed(*wallet, animate);
    }
    // Shows a change that the backend hasn't confirmed yet.
    void Predict(int64_t change)
    {
        if (!wallet) return; // the backend's first wallet will include the change
        wallet->amount += change;
        // The pointer stays the same, but only `Update` stores the new amount and tells the
        // listeners.
        Update(wallet, ShowAtOnce);
    }
    // The callbacks keep `this`, so the object must stay where it is until the answer or the retry
    // has come.
    void Request()
    {
        RequestGetBalance request;
        request.currency = currency;
        Methods::QueueExecutor()->QueueRequest(request,
                                               [this](const std::shared_ptr<CommerceWallet>& reply, const auto&) {
                                                   if (reply) return Update(reply, CountToAmount);
                                                   // Asks again only if there is no earlier wallet to go on with.
                                                   if (!wallet)
                                                       KestrinHost::Instance()->RetryLater([this] { Request(); });
                                               });
    }
};

// The named members refer into the array of the same object. A copy would still refer to the first
// object's wallets, so this must not be copied or moved. The order in `all` has to match the
// indexes below.
struct Wallets {
    std::array<OwnWallet, 3> all = {{{CommerceMethods::CoinsCurrencyID, "coinWallet", {}, {}},
                                     {CommerceMethods::GemsCurrencyID, "gemsWallet", {}, {}},
                                     {CommerceMethods::DustCurrencyID, "dustWallet", {}, {}}}};

    OwnWallet& coins = all[0];
    OwnWallet& gems = all[1];
    OwnWallet& dust = all[2];

    OwnWallet* Find(std::string_view currency)
    {
        // Compares the text of the ids, not the pointers, because `currency` is a `string_view`.
        const auto found = std::ranges::find(all, currency, &OwnWallet::currency);
        return found == all.end() ? nullptr : &*found;
    }
};
const WorldValue<Wallets> s_wallets;

} // namespace

void CommerceStore::LoadWallets()
{
    for (OwnWallet& own : s_wallets->all)
        own.wallet = Methods::Persistence()->Get<CommerceWallet>(own.storageKey);
}

int64_t CommerceMethods::AvailableCoins() { return s_wallets->coins.Amount(); }
int64_t CommerceMethods::AvailableGems() { return s_wallets->gems.Amount(); }
int64_t CommerceMethods::AvailableDust() { return s_wallets->dust.Amount(); }
bool CommerceMethods::DustWalletAvailable() { return s_wallets->dust.wallet != nullptr; }
CommerceMethods::Wallet CommerceMethods::GetCoinWallet() { return s_wallets->coins.wallet; }
CommerceMethods::Wallet CommerceMethods::GetGemWallet() { return s_wallets->gems.wallet; }

void CommerceMethods::UpdateAvailableCoins() { s_wallets->coins.Request(); }
void CommerceMethods::UpdateAvailableGems() { s_wallets->gems.Request(); }
void CommerceMethods::UpdateAvailableDust() { s_wallets->dust.Request(); }

// The amount is a change, not a new balance: with 100 coins, -30 leaves 70.
void CommerceMethods::LocalPredictCoinChange(int64_t amount) { s_wallets->coins.Predict(amount); }
void CommerceMethods::LocalPredictGemChange(int64_t amount) { s_wallets->gems.Predict(amount); }
void CommerceMethods::LocalPredictDustChange(int64_t amount) { s_wallets->dust.Predict(amount); }

// Wallets in other currencies are ignored. The entries must not be null.
void CommerceMethods::UpdateWalletsFromServer(const std::vector<std::shared_ptr<CommerceWallet>>& wallets)
{
    for (const std::shared_ptr<CommerceWallet>& wallet : wallets)
        if (OwnWallet* own = s_wallets->Find(std::to_string(wallet->currency))) own->Update(wallet, ShowAtOnce);
}

CommerceMethods::WalletEvent& CommerceMethods::CoinWalletRefreshedEvent() { return s_wallets->coins.refreshed; }
CommerceMethods::WalletEvent& CommerceMethods::GemsWalletRefreshedEvent() { return s_wallets->gems.refreshed; }
CommerceMethods::WalletEvent& CommerceMethods::DustWalletRefreshedEvent() { return s_wallets->dust.refreshed; }

void CommerceMethods::RegisterCoinWalletListener(const Object* owner,
                                                 std::function<void(const CommerceWallet&, bool)> listener)
{
    CoinWalletRefreshedEvent().Add(owner, std::move(listener));
    // Calls the earlier listeners, too.
    if (const Wallet wallet = GetCoinWallet()) CoinWalletRefreshedEvent()(*wallet, CountToAmount);
}

// At a price of 150, 3 products need 450. False if the product has no price in this currency, or
// if it isn't one of the three kept here.
bool CommerceMethods::CanAffordProduct(const CommerceProduct& product, std::string_view currency,
                                       int64_t amountOfProducts)
{
    const auto price = std::ranges::find(product.prices, currency, &CommercePrice::GetCurrencyId);
    const OwnWallet* own = s_wallets->Find(currency);
    return own && price != product.prices.end() && own->Amount() >= price->amount * amountOfProducts;
}

// `amount` multiplies each price, and its sign gives the direction: a price of 50 with -2 takes
// 100 away.
void CommerceMethods::LocalPredictionOfCurrency(const std::vector<CommercePrice>& prices, int64_t amount)
{
    for (const CommercePrice& price : prices)
        if (OwnWallet* own = s_wallets->Find(price.GetCurrencyId())) own->Predict(price.amount * amount);
}

void CommerceMethods::PredictCurrencyChange(const CommerceProduct& product, int64_t amount)
{
    if (!product.walletAmount) return;
    const std::string currency = product.walletAmount->GetCurrencyId();
    // Dust isn't shown before the backend has confirmed it.
    if (currency != DustCurrencyID) LocalPredictionOfCurrency({*product.walletAmount}, amount);
}

// For a bundle, predicts what its contents pay out. A bundle inside a bundle isn't opened up,
// since the contents go to `PredictCurrencyChange` and not back to this function.
void CommerceMethods::LocalPredictionOfCurrency(const CommerceProduct& product, int64_t amount)
{
    if (product.type != BUNDLE) return PredictCurrencyChange(product, amount);
    if (!product.bundleConfig) return;
    for (const auto& entry : product.bundleConfig->bundleEntries)
        if (const Product content = GetProductWithName(entry.productName)) PredictCurrencyChange(*content, amount);
}
