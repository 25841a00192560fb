#pragma once

#include "connector/Users.h"
#include "peers/backend/Database.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What players own, and what they were given. A player's balance is the sum of their bookings, which also tell where
// the money came from.
class Books {
public:
    explicit Books(Database& database);

    int64_t GetBalance(int64_t player, int32_t currency);
    // Adds the amount, which may be negative, to the balance. The reason is a product's name, "match", or the like.
    void Book(int64_t player, int32_t currency, int64_t amount, const std::string& reason, int64_t now);
    // Returns the sum of all that was booked for this reason from `start` to `end`.
    int64_t SumBetween(int64_t player, int32_t currency, const std::string& reason, int64_t start, int64_t end);

    std::vector<OstrelConnector::Item> GetInventory(int64_t player);
    int64_t CountOwned(int64_t player, const std::string& product);
    // A negative count takes away.
    void AddToInventory(int64_t player, const std::string& product, int64_t count);

    // ---- claims: what players are given only once ----

    // Records that the player gets `item` by this rule, for example "moon" by the rule "gift". Returns false if they
    // got it before.
    bool Claim(int64_t player, const std::string& rule, const std::string& item, int64_t now);
    int64_t CountClaims(int64_t player, const std::string& rule);
    // Returns the time of the latest claim, or 0. Ignores times in the future, which were stored while the clock was
    // wrong.
    int64_t GetLatestClaim(int64_t player, const std::string& rule, int64_t now);
    void DeleteLatestClaim(int64_t player, const std::string& rule);

    // ---- answers to requests that the client may repeat ----

    // Returns the stored answer, or an empty text for a new request.
    std::string FindAnswer(int64_t player, const std::string& requestId);
    void StoreAnswer(int64_t player, const std::string& requestId, const std::string& answer, int64_t now);

    Database& GetDatabase() { return m_database; }

private:
    Database& m_database;
};
