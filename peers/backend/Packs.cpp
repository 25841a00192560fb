#include "peers/backend/Packs.h"

#include "connector/Times.h"
#include "peers/backend/FreeProducts.h"

namespace {

constexpr int64_t DaysUntilRefund = 3;

} // namespace

void Packs::CreateTables(Database& database)
{
    // abandoned: when the player first logged in with the pack still open, or 0. The refund period starts then.
    database.Run("CREATE TABLE IF NOT EXISTS packs (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, "
                 "product TEXT NOT NULL, currency INTEGER NOT NULL, price INTEGER NOT NULL, "
                 "abandoned INTEGER NOT NULL DEFAULT 0)");
}

void Packs::Open(int64_t player, const std::string& product, int32_t currency, int64_t price)
{
    m_books.GetDatabase().Run("INSERT INTO packs (player, product, currency, price) VALUES (?, ?, ?, ?)",
                              {player, product, int64_t{currency}, price});
}

// A pack is refunded in one currency. So a price in another currency isn't added, unless the pack was free until now.
void Packs::AddRepickPrice(int64_t player, int32_t currency, int64_t price)
{
    m_books.GetDatabase().Run("UPDATE packs SET price = price + ?, currency = ? "
                              "WHERE id = (SELECT MAX(id) FROM packs WHERE player = ?) AND (price = 0 OR currency = ?)",
                              {price, int64_t{currency}, player, int64_t{currency}});
}

bool Packs::CloseLatest(int64_t player)
{
    return !m_books.GetDatabase()
                .Run("DELETE FROM packs WHERE id = (SELECT MAX(id) FROM packs WHERE player = ?) RETURNING 1", {player})
                .empty();
}

void Packs::StartRefundPeriod(int64_t player, int64_t now)
{
    // A time in the future was stored while the clock was wrong, and is corrected.
    m_books.GetDatabase().Run("UPDATE packs SET abandoned = ? WHERE player = ? AND (abandoned = 0 OR abandoned > ?)",
                              {now, player, now});
}

void Packs::RefundExpired(int64_t player, int64_t now)
{
    Database& database = m_books.GetDatabase();
    for (const auto& row : database.Run("SELECT id, product, currency, price FROM packs "
                                        "WHERE player = ? AND price > 0 AND abandoned BETWEEN 1 AND ?",
                                        {player, now - DaysUntilRefund * Times::MillisecondsPerDay})) {
        const std::string product = row.Text(1);
        m_books.Book(player, static_cast<int32_t>(row.Integer(2)), row.Integer(3), product, now);
        // For a reward, the player has only paid to get other cards to choose from. The pack itself stays open.
        const bool isReward = m_books.CountClaims(player, TaskRule + product) > 0;
        database.Run(isReward ? "UPDATE packs SET price = 0, abandoned = 0 WHERE id = ?"
                              : "DELETE FROM packs WHERE id = ?",
                     {row.Integer(0)});
    }
}
