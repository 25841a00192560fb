#pragma once

#include "connector/Commerce.h"
#include "services/boosters/BoosterEnums.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct Configuration;

enum Currency : int32_t { Coins = 1, Gems = 10, Dust = 11 };

// The prices of all cards of one rarity, in dust.
struct CardPrice {
    RarityLevel rarity = RarityLevel::Common;
    int64_t dust = 0;      // what the player pays for a card
    int64_t sellsFor = 0;  // what the player gets for selling a card
    std::string anyOfThem; // name of the bundle that gives a random card of this rarity; may be empty
    FIELDS(CardPrice, rarity, dust, sellsFor, anyOfThem)
};

// All products. They come from three sources: the files in assets/catalogue; the cards, each of which is a product; and
// the deposits, which give money. A deposit exists if a bundle, a gift or a tournament names it. Its name tells the
// amount, as in "deposit_40_coins". More may follow, such as the tier of a tournament: "deposit_40_coins_wood".
class Catalogue {
public:
    using Product = std::shared_ptr<OstrelConnector::CommerceProduct>;

    explicit Catalogue(const Configuration& configuration);

    Product Find(std::string_view name) const; // null for an unknown one
    const std::vector<Product>& GetProducts() const { return m_products; }

private:
    void Add(OstrelConnector::CommerceProduct product);
    void AddCards(const Configuration& configuration, const std::vector<CardPrice>& prices);
    void AddDeposit(const std::string& name);

    std::vector<Product> m_products;
    std::map<std::string, Product, std::less<>> m_byName;
};
