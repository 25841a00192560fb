#pragma once

#include "peers/backend/Books.h"

#include <cstdint>
#include <string>

// Packs that were opened and have yet to give their card. The client shows the cards, and buys the chosen one for
// nothing, after a restart too. The price of a pack that it has forgotten is paid back; a reward stays open.
class Packs {
public:
    explicit Packs(Books& books) : m_books(books) {}

    static void CreateTables(Database& database);

    void Open(int64_t player, const std::string& product, int32_t currency, int64_t price);
    void AddRepickPrice(int64_t player, int32_t currency, int64_t price); // of the latest pack
    bool CloseLatest(int64_t player);                                          // false when no pack is open

    // Called when the player logs in again. From then on, the client has some days to show the cards again.
    void StartRefundPeriod(int64_t player, int64_t now);
    void RefundExpired(int64_t player, int64_t now);

private:
    Books& m_books;
};
