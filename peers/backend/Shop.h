#pragma once

#include "connector/Commerce.h"

#include <cstdint>
#include <string>
#include <vector>

class Books;
struct Configuration;
struct BackendCall;

// What a player buys, opens and sells. Prices come from the catalogue, whatever the client says. Call these within a
// transaction. They throw a BackendError if something can't be done.
class Shop {
public:
    using Awards = std::vector<OstrelConnector::ItemWithProduct>;

    Shop(const Configuration& configuration, BackendCall& call);

    void Buy(const std::string& product, const std::string& currency, int32_t count);
    // Buys a bundle, and gives only its contents. Drawn cards aren't among the banned ones, if there are others.
    Awards BuyAndOpen(const std::string& product, const std::string& currency, int32_t count,
                      const std::vector<std::string>& banned);
    Awards OpenOwned(const std::string& product, const std::vector<std::string>& banned);
    void Sell(const std::string& product, int32_t currency, int32_t count);

private:
    using Product = OstrelConnector::CommerceProduct;

    const Product& Find(const std::string& name) const;
    void Pay(const Product& product, const std::string& currency, int32_t count);
    void Give(const Product& product, int32_t count);
    void RecordEntitlement(const Product& product, const std::string& currency, int32_t count);
    void Open(const Product& bundle, const std::vector<std::string>& banned, Awards& awards);

    const Configuration& m_configuration;
    BackendCall& m_call;
    Books& m_books;
};
