#include "peers/backend/Packs.h"

#include "connector/Times.h"
#include "peers/backend/FreeProducts.h"

namespace {

constexpr int64_t DaysToGoOn = 3;

} // namespace

void Packs::CreateTables(Database& database)
{
    database.Run("CREATE TABLE IF NOT EXISTS packs (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, "
                 "product TEXT NOT NULL, currency INTEGER NOT NULL, price INTEGER NOT NULL, "
                 "abandoned INTEGER NOT NULL DEFAULT 0)");
}

void Packs::Open(int64_t player, const std::string& product, int32_t currency, int64_t price)
{
    m_books.GetDatabase().Run("INSERT INTO packs (player, product, currency, price) VALUES (?, ?, ?, ?)",
                              {player, product, int64_t{currency}, price});
}

// A pack that was a reward has cost nothing in another currency.
void Packs::PayForOtherCards(int64_t player, int32_t currency, int64_t price)
{
    m_books.GetDatabase().Run("UPDATE packs SET price = price + ?, currency = ? "
                              "WHERE id = (SELECT MAX(id) FROM packs WHERE player = ?) AND (price = 0 OR currency = ?)",
                              {price, int64_t{currency}, player, int64_t{currency}});
}

bool Packs::TakeCard(int64_t player)
{
    return !m_books.GetDatabase()
                .Run("DELETE FROM packs WHERE id = (SELECT MAX(id) FROM packs WHERE player = ?) RETURNING 1", {player})
                .empty();
}

void Packs::Abandon(int64_t player, int64_t now)
{
    // Also those that were left while the clock was ahead.
    m_books.GetDatabase().Run("UPDATE packs SET abandoned = ? WHERE player = ? AND (abandoned = 0 OR abandoned > ?)",
                              {now, player, now});
}

void Packs::PayBackAbandoned(int64_t player, int64_t now)
{
    for (const auto& row : m_books.GetDatabase().Run("DELETE FROM packs WHERE player = ? AND abandoned BETWEEN 1 AND ? "
                                                     "RETURNING product, currency, price",
                                                     {player, now - DaysToGoOn * Times::MillisecondsPerDay})) {
        const std::string product = row.Text(0);
        m_books.Book(player, static_cast<int32_t>(row.Integer(1)), row.Integer(2), product, now);
        m_books.ForgetLatestClaim(player, TaskRule + product); // of one that was a reward
    }
}
