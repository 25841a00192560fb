#pragma once

#include "peers/backend/Books.h"

#include <cstdint>
#include <string>

// Card packs that players have bought, and from which they haven't chosen a card yet. The client shows the cards, and
// then buys the chosen card for nothing, also after a restart. If the client no longer knows the pack, the backend
// refunds its price some days later. A pack that was a reward can still be used after the refund.
class Packs {
public:
    explicit Packs(Books& books) : m_books(books) {}

    static void CreateTables(Database& database);

    void Open(int64_t player, const std::string& product, int32_t currency, int64_t price);
    // The player has paid for other cards to choose from in the latest pack. This raises what a refund gives back.
    void AddRepickPrice(int64_t player, int32_t currency, int64_t price);
    // The player has chosen a card. Returns false if no pack is open.
    bool CloseLatest(int64_t player);

    // Called at each login. If a pack is still open then, the client has some days to show its cards again.
    void StartRefundPeriod(int64_t player, int64_t now);
    // Refunds the packs whose refund period is over.
    void RefundExpired(int64_t player, int64_t now);

private:
    Books& m_books;
};
