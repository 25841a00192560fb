#include "peers/backend/Shop.h"

#include "peers/backend/Backend.h"
#include "peers/backend/Configuration.h"
#include "peers/backend/FreeProducts.h"
#include "peers/backend/Packs.h"
#include "platform/crypto/Crypto.h"
#include "services/commerce/CommerceHelper.h"
#include "services/commerce/CommerceMethods.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr int32_t MaxCount = 1000; // of products in one request

// Returns how many products the client asks for: a count that it has left out is 0, and stands for 1. Throws if the
// count is absurd.
int32_t CheckCount(int32_t count)
{
    if (count < 0 || count > MaxCount) throw BackendError("invalid_amount");
    return std::max(1, count);
}

const CommercePrice& FindPrice(const std::vector<CommercePrice>& prices, const std::string& currency)
{
    const auto price = std::ranges::find(prices, currency, &CommercePrice::GetCurrencyId);
    if (price == prices.end()) throw BackendError("no_such_price", "currency " + currency);
    return *price;
}

size_t RandomIndex(size_t count)
{
    uint32_t number = 0;
    for (const unsigned char byte : Crypto::RandomBytes(4))
        number = number << 8 | byte;
    return number % count;
}

} // namespace

Shop::Shop(const Configuration& configuration, BackendCall& call)
    : m_configuration(configuration), m_call(call), m_books(call.players.GetBooks())
{
}

const CommerceProduct& Shop::Find(const std::string& name) const
{
    const auto product = m_configuration.catalogue->Find(name);
    if (!product) throw BackendError(ServerError::ENTITY_NOT_FOUND, "product " + name);
    return *product;
}

void Shop::Buy(const std::string& name, const std::string& currency, int32_t count)
{
    const CommerceProduct& product = Find(name);
    count = CheckCount(count);
    Pay(product, currency, count);
    Give(product, count);
    RecordEntitlement(product, currency, count);
}

Shop::Awards Shop::BuyAndOpen(const std::string& name, const std::string& currency, int32_t count,
                              const std::vector<std::string>& banned)
{
    const CommerceProduct& bundle = Find(name);
    count = CheckCount(count);
    Pay(bundle, currency, count);
    Awards awards;
    for (int32_t i = 0; i < count; ++i)
        Open(bundle, banned, awards);
    return awards;
}

Shop::Awards Shop::OpenOwned(const std::string& name, const std::vector<std::string>& banned)
{
    if (m_books.CountOwned(m_call.userId, name) < 1) throw BackendError("not_owned", name);
    m_books.AddToInventory(m_call.userId, name, -1);
    Awards awards;
    Open(Find(name), banned, awards);
    return awards;
}

void Shop::Sell(const std::string& name, int32_t currency, int32_t count)
{
    const CommerceProduct& product = Find(name);
    const CommercePrice& price = FindPrice(product.sellPrices, std::to_string(currency));
    count = CheckCount(count);
    if (m_books.CountOwned(m_call.userId, name) < count) throw BackendError("not_owned", name);
    m_books.AddToInventory(m_call.userId, name, -count);
    m_books.Book(m_call.userId, price.currency, price.amount * count, name, m_call.now);
}

// Takes the price from the player's balance. Throws if that is too low, if the product can't be bought again, or if it
// is free, but not for this player at this time.
void Shop::Pay(const CommerceProduct& product, const std::string& currency, int32_t count)
{
    const CommercePrice& price = FindPrice(product.prices, currency);
    const bool ownsOneTimeProduct =
        product.type == CommerceMethods::ONETIME && m_books.CountOwned(m_call.userId, product.name) > 0;
    // An offer can be bought only once. The player owns the offer itself until it is opened, and its marker afterwards.
    const auto offer = CommerceHelper::GetOfferBundleConfig(product.config);
    const bool exceedsOffer = offer && !offer->oneTimeMarker.empty() &&
                              (count > 1 || m_books.CountOwned(m_call.userId, product.name) > 0 ||
                               m_books.CountOwned(m_call.userId, offer->oneTimeMarker) > 0);
    if (ownsOneTimeProduct || exceedsOffer) throw BackendError("already_owned", product.name);

    const int64_t cost = price.amount * count;
    if (cost > 0) {
        if (m_books.GetBalance(m_call.userId, price.currency) < cost)
            throw BackendError("not_enough_currency", product.name);
        return m_books.Book(m_call.userId, price.currency, -cost, product.name, m_call.now);
    }
    const auto state = TWPublicUserState::GetPublicUserStateFromString(
        m_call.players.ReadDocument(m_call.userId, Players::PublicReadDocument));
    const FreeClaim claim{m_configuration, m_books, m_call.userId, state.userExperience, m_call.now};
    if (count != 1 || !ClaimFreeProduct(claim, product)) throw BackendError("not_due", product.name);
}

void Shop::Give(const CommerceProduct& product, int32_t count)
{
    if (product.type == CommerceMethods::WALLETDEPOSIT && product.walletAmount)
        m_books.Book(m_call.userId, product.walletAmount->currency, product.walletAmount->amount * count, product.name,
                     m_call.now);
    else if (product.type == CommerceMethods::ONETIME) // a player can own only one of these
        m_books.AddToInventory(m_call.userId, product.name,
                               m_books.CountOwned(m_call.userId, product.name) > 0 ? 0 : 1);
    else if (product.type != CommerceMethods::CLIENT_DEFINED) // the game itself applies the effect of those
        m_books.AddToInventory(m_call.userId, product.name, count);
}

// Some products give the player a right to something later: a card from a pack, or a tournament's prizes. This right is
// recorded here.
void Shop::RecordEntitlement(const CommerceProduct& product, const std::string& currency, int32_t count)
{
    const CommercePrice& price = FindPrice(product.prices, currency);
    const CommerceConfig& commerce = m_configuration.commerce;
    if (product.name.starts_with(commerce.PremiumCardPackPickerPrefix) ||
        product.name == m_configuration.products.longDailyQuestRewardProduct) // this reward is a pack, too
        Packs(m_books).Open(m_call.userId, product.name, price.currency, price.amount * count);
    if (product.name.starts_with(commerce.PremiumCardPackRepickPrefix))
        Packs(m_books).AddRepickPrice(m_call.userId, price.currency, price.amount * count);
    for (const Tournament& tournament : m_configuration.tournaments.tournaments)
        if (std::ranges::find(tournament.tournamentTiers, product.name, &TournamentTier::entryFeeProduct) !=
            tournament.tournamentTiers.end()) {
            const std::string rule = TournamentEntryRule + product.name;
            const int64_t earlier = m_books.CountClaims(m_call.userId, rule);
            m_books.Claim(m_call.userId, rule, std::to_string(earlier + 1), m_call.now);
            return;
        }
}

// Gives the contents of the bundle: all of them, or as many random ones as its configuration says.
void Shop::Open(const CommerceProduct& bundle, const std::vector<std::string>& banned, Awards& awards)
{
    if (bundle.type != CommerceMethods::BUNDLE || !bundle.bundleConfig)
        throw BackendError(ServerError::ENTITY_NOT_FOUND, bundle.name + " is no bundle");
    std::vector<CommerceBundleConfigEntry> entries = bundle.bundleConfig->bundleEntries;
    // 0 if the player gets all of the contents.
    const auto drawnCount = std::min<size_t>(std::max(0, bundle.bundleConfig->numberOfEntriesToPick), entries.size());
    const auto isBanned = [&](const CommerceBundleConfigEntry& entry) {
        return std::ranges::find(banned, entry.productName) != banned.end();
    };
    // Leaves out the banned products, unless too few others are left.
    if (drawnCount > 0 && entries.size() - std::ranges::count_if(entries, isBanned) >= drawnCount)
        std::erase_if(entries, isBanned);
    while (drawnCount > 0 && entries.size() > drawnCount)
        entries.erase(entries.begin() + static_cast<ptrdiff_t>(RandomIndex(entries.size())));

    for (const CommerceBundleConfigEntry& entry : entries) {
        const CommerceProduct& content = Find(entry.productName);
        if (content.type == CommerceMethods::BUNDLE) {
            for (int32_t i = 0; i < entry.amount; ++i)
                Open(content, banned, awards);
            continue;
        }
        Give(content, entry.amount);
        awards.push_back({m_configuration.catalogue->Find(entry.productName), entry.amount});
    }
}
