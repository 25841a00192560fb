#pragma once

#include "connector/Commerce.h"

#include <cstdint>
#include <string>
#include <vector>

class Books;
struct Configuration;
struct BackendCall;

// What a player buys, opens and sells. Prices come from the catalogue, whatever the client says. Whoever calls these
// has begun a transaction; what can't be done throws a BackendError.
class Shop {
public:
    using Awards = std::vector<OstrelConnector::ItemWithProduct>;

    Shop(const Configuration& configuration, BackendCall& call);

    void Buy(const std::string& product, const std::string& currency, int32_t count);
    // A bundle, of which only the contents are ever owned. Drawn cards aren't among the banned, if there are others.
    Awards BuyAndOpen(const std::string& product, const std::string& currency, int32_t count,
                      const std::vector<std::string>& banned);
    Awards OpenOwned(const std::string& product, const std::vector<std::string>& banned);
    void Sell(const std::string& product, int32_t currency, int32_t count);

private:
    using Product = OstrelConnector::CommerceProduct;

    const Product& Find(const std::string& name) const;
    void Pay(const Product& product, const std::string& currency, int32_t count);
    void Give(const Product& product, int32_t count);
    void NoteUse(const Product& product, const std::string& currency, int32_t count);
    void Open(const Product& bundle, const std::vector<std::string>& banned, Awards& awards);

    const Configuration& m_configuration;
    BackendCall& m_call;
    Books& m_books;
};
