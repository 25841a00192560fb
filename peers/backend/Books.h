#pragma once

#include "connector/Users.h"
#include "peers/backend/Database.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What the players have. Money is the sum of its bookings, so that it can always be told where it came from.
class Books {
public:
    explicit Books(Database& database);

    int64_t GetBalance(int64_t player, int32_t currency);
    // Adds the amount, which may be negative. The reason is a product's name, or "match".
    void Book(int64_t player, int32_t currency, int64_t amount, const std::string& reason, int64_t now);
    // What was booked for that reason.
    int64_t SumBetween(int64_t player, int32_t currency, const std::string& reason, int64_t start, int64_t end);

    std::vector<OstrelConnector::Item> GetInventory(int64_t player);
    int64_t CountOwned(int64_t player, const std::string& product);
    // Takes some away if the count is negative.
    void AddToInventory(int64_t player, const std::string& product, int64_t count);

    // ---- what is given once ----

    // Notes that the player has got it. False if that is known already.
    bool Claim(int64_t player, const std::string& rule, const std::string& item, int64_t now);
    int64_t CountClaims(int64_t player, const std::string& rule);
    // When it was, or 0. Claims that lie in the future, because the clock was ahead, don't count.
    int64_t GetLatestClaim(int64_t player, const std::string& rule, int64_t now);
    void DeleteLatestClaim(int64_t player, const std::string& rule);

    // ---- answers ----

    // What was answered to a request that may come again. Empty for a new one.
    std::string FindAnswer(int64_t player, const std::string& requestId);
    void StoreAnswer(int64_t player, const std::string& requestId, const std::string& answer, int64_t now);

    Database& GetDatabase() { return m_database; }

private:
    Database& m_database;
};
