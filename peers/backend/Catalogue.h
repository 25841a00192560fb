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

// What cards of one rarity cost and bring.
struct CardPrice {
    RarityLevel rarity = RarityLevel::Common;
    int64_t dust = 0;
    int64_t sellsFor = 0;  // dust
    std::string anyOfThem; // the bundle that gives one of them
    FIELDS(CardPrice, rarity, dust, sellsFor, anyOfThem)
};

// What can be bought: the authored products, one for each card of the game, and plain deposits. A deposit is named
// after what it brings, as in "deposit_40_coins" or "deposit_40_coins_wood", and exists because a bundle, a gift or a
// tournament names it.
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
