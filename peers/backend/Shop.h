#pragma once

#include "connector/Commerce.h"

#include <cstdint>
#include <string>
#include <vector>

class Books;
struct Configuration;
struct BackendCall;

// Buys, opens and sells products for the player who has sent the request. Prices come from the catalogue, whatever the
// client says. Call these functions within a transaction: they throw a `BackendError` if the player can't do this, and
// may have changed something before.
class Shop {
public:
    using Awards = std::vector<OstrelConnector::ItemWithProduct>;

    Shop(const Configuration& configuration, BackendCall& call);

    void Buy(const std::string& product, const std::string& currency, int32_t count);
    // Buys a bundle and opens it at once: the player gets its contents, which are returned. If the contents are drawn
    // at random, `banned` products aren't among them, unless there are too few others.
    Awards BuyAndOpen(const std::string& product, const std::string& currency, int32_t count,
                      const std::vector<std::string>& banned);
    // Opens a bundle that the player owns.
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
