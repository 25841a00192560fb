/*
 * Keeps the catalogue of products, sorted into the kinds that screens ask for, and answers lookups
 * in it. A catalogue comes from the device's storage or from the backend, and both ways lead
 * through `HandleAllCommerceProducts`, which builds a new one by the names and prefixes in
 * `CommerceConfig` and replaces the old one in `s_state`. A backend answer is also stored for
 * later runs, and then sets off the steps that need products, before listeners are told. The
 * configuration must be ready before a catalogue is loaded.
 */
#include "platform/objects/WorldValue.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/commerce/CommerceMethods.h"
#include "services/commerce/CommerceStore.h"

#include <algorithm>
#include <map>

using namespace OstrelConnector;

namespace {

constexpr const char* DetailsKey = "commerceDetails";

using ProductPtr = std::shared_ptr<CommerceProduct>;
using ProductPtrs = std::vector<ProductPtr>;
using ProductsByName = std::map<std::string, ProductPtr, std::less<>>;

// All products, and those of each kind that screens ask for.
struct Catalogue {
    ProductsByName allProducts;
    // Keyed by the full name, prefix included. The groups share their product objects with
    // `allProducts`.
    ProductsByName boosterProducts;
    ProductPtrs levelUpProducts;
    ProductPtr levelUpProduct; // the one that `LevelUpProductStoreKey` names
    ProductPtrs dailyQuestProducts;
    ProductPtr dailyQuestTutorialProduct;
    ProductPtrs coinPack;
    ProductPtrs gemPack;
    ProductPtrs premiumBoosterPackPicker;
    ProductPtrs premiumBoosterPackRepick;
    ProductPtrs inviteFriendRewardBundles;
};

struct State {
    Catalogue catalogue;
    bool received = false; // from the backend, in this run of the game
    Event<> onReceived;
};
const WorldValue<State> s_state;

// Null if there is no such name. The map's transparent comparison lets it search by a
// `string_view` without building a string.
ProductPtr Find(const ProductsByName& products, std::string_view name)
{
    const auto found = products.find(name);
    return found == products.end() ? nullptr : found->second;
}

// Makes a new list of pointers to const products, so a caller's list stays valid when the
// catalogue is replaced.
CommerceMethods::Products Copy(const ProductPtrs& products) { return {products.begin(), products.end()}; }

void AddProduct(const ProductPtr& product, const CommerceConfig& config, Catalogue& catalogue)
{
    const std::string& name = product->name;
    // A product can be of several kinds: the groups below don't exclude one another.
    if (name.starts_with(config.BoosterPrefix)) catalogue.boosterProducts.emplace(name, product);
    if (std::ranges::find(config.LevelUpProductsStoreKey, name) != config.LevelUpProductsStoreKey.end())
        catalogue.levelUpProducts.push_back(product);

    // The order matters within this chain and the next one, since a product joins only the first
    // group that matches. A product with exactly the level-up name isn't listed as a daily quest,
    // even if it has that prefix, and the tutorial product is recognised only if its name doesn't
    // begin with `DailyQuestPrefix`.
    if (name == config.LevelUpProductStoreKey)
        catalogue.levelUpProduct = product;
    else if (name.starts_with(config.DailyQuestPrefix))
        catalogue.dailyQuestProducts.push_back(product);
    else if (name.starts_with(config.DailyTutorialQuestFinal))
        catalogue.dailyQuestTutorialProduct = product;

    if (name.starts_with(config.CoinPackPrefix))
        catalogue.coinPack.push_back(product);
    else if (name.starts_with(config.GemPackPrefix))
        catalogue.gemPack.push_back(product);
    else if (name.starts_with(config.PremiumCardPackPickerPrefix))
        catalogue.premiumBoosterPackPicker.push_back(product);
    else if (name.starts_with(config.PremiumCardPackRepickPrefix))
        catalogue.premiumBoosterPackRepick.push_back(product);
    else if (name.starts_with(config.InviteFriendRewardPrefix))
        catalogue.inviteFriendRewardBundles.push_back(product);

    // `emplace` keeps the first product if a name occurs twice, while the lists above take both.
    catalogue.allProducts.emplace(name, product);
}

// Fills a separate catalogue and moves it into place at the end, so groups don't pile up over
// several answers. Products that callers still hold through a `Product` pointer outlive the
// replacement.
void HandleAllCommerceProducts(const CommerceDetails& details)
{
    const CommerceConfig& config = CommerceMethods::CommerceConfig();
    Catalogue newCatalogue;
    // These two products stay if the new catalogue lacks them.
    newCatalogue.levelUpProduct = s_state->catalogue.levelUpProduct;
    newCatalogue.dailyQuestTutorialProduct = s_state->catalogue.dailyQuestTutorialProduct;
    for (const ProductPtr& product : details.products)
        AddProduct(product, config, newCatalogue);
    s_state->catalogue = std::move(newCatalogue);
}

} // namespace

void CommerceStore::LoadCatalogue() { CommerceMethods::PullCachedCommerceDetails(); }

// With the catalogue, the game can also apply what the player owns but hasn't used yet.
void CommerceStore::RequestCatalogue()
{
    // Without details, the current catalogue stays in use and the whole request is made again
    // later.
    Methods::QueueExecutor()->QueueRequest(RequestCommerceDetails(),
                                           [](const std::shared_ptr<CommerceDetails>& details, const auto&) {
                                               if (!details)
                                                   return KestrinHost::Instance()->RetryLater(&RequestCatalogue);
                                               // Must come before the steps below: `CheckAdsFree`
                                               // and `CheckAddEnergy` look up owned items by name
                                               // and skip those that the catalogue lacks.
                                               HandleAllCommerceProducts(*details);
                                               CommerceMethods::BuyStartBoostersIfNewUser();
                                               // `PullCachedCommerceDetails` reads this entry under
                                               // the same key.
                                               Methods::Persistence()->Put(DetailsKey, details);
                                               CommerceMethods::AutoOpenBundles();
                                               CommerceMethods::CheckAdsFree();
                                               CommerceMethods::CheckAddEnergy();
                                               s_state->onReceived();
                                               s_state->received = true;
                                           });
}

void CommerceMethods::PullCachedCommerceDetails()
{
    const auto persistence = Methods::Persistence();
    // If there is no storage yet, or nothing is stored, the current catalogue stays as it is.
    if (const auto details = persistence ? persistence->Get<CommerceDetails>(DetailsKey) : nullptr)
        HandleAllCommerceProducts(*details);
}

// Also true for a catalogue that an earlier run of the game has stored, unlike `commerceDetailsRecieved`.
bool CommerceMethods::CommerceDetailsReceived() { return !s_state->catalogue.allProducts.empty(); }
bool CommerceMethods::commerceDetailsRecieved() { return s_state->received; }
Event<>& CommerceMethods::OnCommerceDetailsRecieved() { return s_state->onReceived; }

void CommerceMethods::RegisterCommerceDetailsReadListener(const Object* owner, std::function<void()> listener)
{
    // Adding comes first, so that the new listener is among those called below. It may be called
    // for a stored catalogue and again when the backend answers, so it has to bear repeated calls.
    OnCommerceDetailsRecieved().Add(owner, std::move(listener));
    if (CommerceDetailsReceived()) OnCommerceDetailsRecieved()(); // calls the earlier listeners, too
}

CommerceMethods::Product CommerceMethods::GetProductWithName(std::string_view name)
{
    if (name.empty()) return nullptr;
    // Loads the stored catalogue on demand. As long as the catalogue is empty, each lookup tries
    // this again.
    if (!CommerceDetailsReceived()) PullCachedCommerceDetails();
    return Find(s_state->catalogue.allProducts, name);
}

CommerceMethods::Products CommerceMethods::GetAllCommerceProducts()
{
    Products products;
    // The map yields products in the order of their names, whereas the lists of kinds keep the
    // order in which the products came.
    for (const auto& [name, product] : s_state->catalogue.allProducts)
        products.push_back(product);
    return products;
}

CommerceMethods::Product CommerceMethods::GetBoosterProduct(std::string_view internalName)
{
    const std::string& prefix = CommerceConfig().BoosterPrefix;
    const ProductsByName& products = s_state->catalogue.boosterProducts;
    // A name that begins with the prefix is first tried as it is. If that finds nothing, the
    // prefix is added all the same, which finds a card whose own name begins with those letters:
    // with a prefix `b_`, the name `b_x` is looked up as `b_x` and then as `b_b_x`.
    if (internalName.starts_with(prefix))
        if (const ProductPtr product = Find(products, internalName)) return product;
    return Find(products, prefix + std::string(internalName));
}

CommerceMethods::Product CommerceMethods::GetBoosterPackProduct()
{
    const ProductPtrs& packs = s_state->catalogue.premiumBoosterPackPicker;
    // The first pack in the order of the catalogue's products counts; further ones are ignored
    // here.
    return packs.empty() ? nullptr : packs.front();
}

CommerceMethods::Product CommerceMethods::GetBoosterPackRepickProduct(int pickIndex)
{
    const ProductPtrs& repicks = s_state->catalogue.premiumBoosterPackRepick;
    // The index counts from 0: with two repicks, 0 and 1 give a product, while -1 and 2 give null.
    // `std::ssize` is signed, so the comparison with an `int` holds for negative values, too.
    return pickIndex >= 0 && pickIndex < std::ssize(repicks) ? repicks[pickIndex] : nullptr;
}

CommerceMethods::Products CommerceMethods::GetAllCoinPackProducts() { return Copy(s_state->catalogue.coinPack); }
CommerceMethods::Products CommerceMethods::GetAllGemPackProducts() { return Copy(s_state->catalogue.gemPack); }
CommerceMethods::Products CommerceMethods::GetLevelUpProducts() { return Copy(s_state->catalogue.levelUpProducts); }
CommerceMethods::Product CommerceMethods::GetLevelUpProduct() { return s_state->catalogue.levelUpProduct; }
CommerceMethods::Products CommerceMethods::GetAllDailyQuestProducts()
{
    return Copy(s_state->catalogue.dailyQuestProducts);
}
CommerceMethods::Product CommerceMethods::GetDailyChallengeTutorialProduct()
{
    // Null until some catalogue has contained it; afterwards it survives catalogues that lack it.
    return s_state->catalogue.dailyQuestTutorialProduct;
}
CommerceMethods::Products CommerceMethods::GetAllInviteFriendBundles()
{
    return Copy(s_state->catalogue.inviteFriendRewardBundles);
}

CommerceMethods::Products CommerceMethods::GetGemRefillProducts()
{
    Products products;
    // The configuration decides which products appear and in which order. Names that the catalogue
    // lacks are left out, so the result can be shorter than the configured list, or empty.
    for (const std::string& name : CommerceConfig().RefillGemsProducts)
        if (Product product = GetProductWithName(name)) products.push_back(std::move(product));
    return products;
}
