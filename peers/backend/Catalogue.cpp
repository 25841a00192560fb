/*
 * Builds the product list in the constructor; after that, products are only looked up by name or
 * listed. Authored products go in first, then the cards with their random bundles, and last the
 * deposits that tournaments, gifts and bundles name. The order matters: it decides the product
 * ids, and a deposit is skipped if its name is already taken. The list and the name index share
 * the same product objects, and `Add` keeps the two in step.
 */
#include "peers/backend/Catalogue.h"

#include "peers/backend/Configuration.h"
#include "platform/files/AuthoredRecord.h"
#include "platform/log/Debug.h"
#include "services/commerce/CommerceMethods.h"

#include <algorithm>
#include <charconv>

namespace {

// Card prices are kept apart from the products, since they yield products only once `AddCards`
// combines them with the configuration's cards.
struct AuthoredProducts {
    std::vector<CardPrice> cards;
    std::vector<CommerceProduct> products;
    FIELDS(AuthoredProducts, cards, products)
};

} // namespace

Catalogue::Catalogue(const Configuration& configuration)
{
    if (const auto authored = LoadAuthored<AuthoredProducts>("catalogue/products.json")) {
        for (CommerceProduct& product : authored->products)
            Add(std::move(product));
        AddCards(configuration, authored->cards);
    }

    const auto addDeposits = [&](const ProductsByWins& names) {
        for (const std::string& name : names.value_or(std::vector<std::string>()))
            AddDeposit(name);
    };
    for (const Tournament& tournament : configuration.tournaments.tournaments) {
        addDeposits(tournament.overallOneTimeRewards);
        for (const TournamentTier& tier : tournament.tournamentTiers) {
            addDeposits(tier.oneTimeProducts);
            addDeposits(tier.rewardProducts);
        }
    }
    for (const OneTimeGift& gift : configuration.gifts.gifts)
        AddDeposit(gift.giftProductKey.value_or(""));
    // One pass is enough, since a deposit has no bundle entries that could name further deposits.
    for (const Product& product : std::vector(m_products)) // a copy, since `AddDeposit` adds products
        if (product->bundleConfig)
            for (const auto& entry : product->bundleConfig->bundleEntries)
                AddDeposit(entry.productName);
}

void Catalogue::AddCards(const Configuration& configuration, const std::vector<CardPrice>& prices)
{
    // For each price, the bundle that draws one of its cards at random.
    std::vector<CommerceProduct> randomCardBundles(prices.size());
    for (const Card& card : configuration.cards) {
        CommerceProduct product;
        product.name = configuration.commerce.BoosterPrefix + card.name;
        product.type = CommerceMethods::CONSUMABLE;
        // Cards from a pack or the start set are bought for 0 coins. `ClaimFreeProduct` decides who may do so.
        product.prices = {{Coins, 0}};
        // Cards of the start set can't be bought for dust, sold or drawn at random, since every player has them.
        const auto& startSet = configuration.commerce.StartBoosters;
        // A card whose rarity has no price keeps only its price of 0 coins: it has no dust price
        // and no sell price, and is in no random bundle.
        const auto price = std::ranges::find(prices, card.rariry, &CardPrice::rarity);
        if (price != prices.end() && std::ranges::find(startSet, card.name) == startSet.end()) {
            product.prices.push_back({Dust, price->dust});
            product.sellPrices = {{Dust, price->sellsFor}};
            // The bundles run parallel to `prices`: a card that matches `prices[2]` goes into
            // `randomCardBundles[2]`. The first such card creates the bundle's configuration.
            auto& bundle = randomCardBundles[price - prices.begin()].bundleConfig;
            if (!bundle) bundle = {.numberOfEntriesToPick = 1, .bundleEntries = {}};
            bundle->bundleEntries.push_back({product.name, /*amount=*/1});
        }
        Add(std::move(product));
    }
    // Bundles can be added only now, after the loop over the cards has filled them.
    for (size_t i = 0; i < prices.size(); ++i) {
        if (prices[i].anyOfThem.empty()) continue;
        randomCardBundles[i].name = prices[i].anyOfThem;
        randomCardBundles[i].type = CommerceMethods::BUNDLE;
        randomCardBundles[i].prices = {{Coins, 0}};
        Add(std::move(randomCardBundles[i]));
    }
}

// Does nothing for names of other products, or if there is such a deposit already.
void Catalogue::AddDeposit(const std::string& name)
{
    constexpr std::string_view prefix = "deposit_";
    // This also drops the empty name of a gift without a product. Several tiers may name the same
    // deposit, which is no error here, whereas `Add` would log one.
    if (!name.starts_with(prefix) || m_byName.contains(name)) return;
    CommerceProduct deposit;
    deposit.name = name;
    deposit.type = CommerceMethods::WALLETDEPOSIT;
    deposit.prices = {{Coins, 0}};
    deposit.walletAmount.emplace();
    const char* const end = name.data() + name.size();
    // For "deposit_40_coins_wood", this reads 40 and stops at "_coins_wood", whose start then
    // selects `Coins`. Without digits, or with a number too large for the amount, `error` is set.
    const auto [amountEnd, error] = std::from_chars(name.data() + prefix.size(), end, deposit.walletAmount->amount);
    const std::string_view currency(amountEnd, end);
    if (currency.starts_with("_coins")) deposit.walletAmount->currency = Coins;
    if (currency.starts_with("_gems")) deposit.walletAmount->currency = Gems;
    if (error != std::errc() || deposit.walletAmount->currency == 0)
        return Debug::LogError(name + " names no amount and currency, as deposit_40_coins does");
    Add(std::move(deposit));
}

void Catalogue::Add(CommerceProduct product)
{
    // Ids are positions in the list plus 1, so the first product gets 1. A rejected duplicate
    // doesn't lengthen the list and so leaves no gap.
    product.productId = static_cast<int64_t>(m_products.size()) + 1;
    const auto added = std::make_shared<CommerceProduct>(std::move(product));
    // The first product of a name wins. The index holds a copy of the name, so a product must not
    // be renamed later.
    if (!m_byName.emplace(added->name, added).second) return Debug::LogError("two products are named " + added->name);
    m_products.push_back(added);
}

Catalogue::Product Catalogue::Find(std::string_view name) const
{
    const auto found = m_byName.find(name);
    return found == m_byName.end() ? nullptr : found->second;
}
