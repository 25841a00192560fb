/*
 * Records what players own and what they have already received. A balance isn't stored but summed
 * from the player's bookings, while the inventory keeps one count for each product. Claims and
 * answers let callers recognise repeats: an item can be claimed once under a rule, and a repeated
 * request can be given its earlier answer. Changes that belong together need a transaction around
 * the calls, since no method here opens one.
 */
#include "peers/backend/Books.h"

#include "connector/Times.h"

using OstrelConnector::Item;

namespace {

// How long answers are kept for clients that repeat a request.
constexpr int64_t AnswerLifetime = 90 * Times::MillisecondsPerDay;

} // namespace

Books::Books(Database& database) : m_database(database)
{
    m_database.Run("CREATE TABLE IF NOT EXISTS bookings (player INTEGER NOT NULL, currency INTEGER NOT NULL, "
                   "amount INTEGER NOT NULL, reason TEXT NOT NULL, time INTEGER NOT NULL)");
    // Holds every column that the two sums read, so SQLite can answer them from the index alone.
    // `time` follows the columns that are compared for equality, so that a period is one
    // continuous range.
    m_database.Run("CREATE INDEX IF NOT EXISTS wallets ON bookings (player, currency, reason, time, amount)");
    m_database.Run("CREATE TABLE IF NOT EXISTS inventory (player INTEGER NOT NULL, product TEXT NOT NULL, "
                   "count INTEGER NOT NULL, PRIMARY KEY (player, product))");
    m_database.Run("CREATE TABLE IF NOT EXISTS claims (player INTEGER NOT NULL, rule TEXT NOT NULL, "
                   "item TEXT NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (player, rule, item))");
    m_database.Run("CREATE TABLE IF NOT EXISTS answers (player INTEGER NOT NULL, request TEXT NOT NULL, "
                   "answer TEXT NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (player, request))");
    m_database.Run("CREATE INDEX IF NOT EXISTS old_answers ON answers (time)");
}

int64_t Books::GetBalance(int64_t player, int32_t currency)
{
    // Without bookings the sum is null, which `Row::Integer` returns as 0.
    return m_database
        .Run("SELECT SUM(amount) FROM bookings WHERE player = ? AND currency = ?", {player, int64_t{currency}})[0]
        .Integer(0);
}

// A negative amount takes money away: bookings of 100 and -30 leave 70. The balance isn't checked
// here, so a caller that spends has to check it first.
void Books::Book(int64_t player, int32_t currency, int64_t amount, const std::string& reason, int64_t now)
{
    if (amount == 0) return;
    m_database.Run("INSERT INTO bookings (player, currency, amount, reason, time) VALUES (?, ?, ?, ?, ?)",
                   {player, int64_t{currency}, amount, reason, now});
}

int64_t Books::SumBetween(int64_t player, int32_t currency, const std::string& reason, int64_t start, int64_t end)
{
    // BETWEEN includes both ends. Of two periods that meet at 100, both would count a booking made
    // at 100.
    return m_database
        .Run("SELECT SUM(amount) FROM bookings WHERE player = ? AND currency = ? AND reason = ? "
             "AND time BETWEEN ? AND ?",
             {player, int64_t{currency}, reason, start, end})[0]
        .Integer(0);
}

std::vector<Item> Books::GetInventory(int64_t player)
{
    std::vector<Item> items;
    // The order of the row ids keeps a product in its place when its count changes.
    for (const auto& row :
         m_database.Run("SELECT product, count FROM inventory WHERE player = ? ORDER BY rowid", {player}))
        items.push_back({row.Text(0), static_cast<int32_t>(row.Integer(1))});
    return items;
}

int64_t Books::CountOwned(int64_t player, const std::string& product)
{
    const auto rows = m_database.Run("SELECT count FROM inventory WHERE player = ? AND product = ?", {player, product});
    return rows.empty() ? 0 : rows[0].Integer(0);
}

void Books::AddToInventory(int64_t player, const std::string& product, int64_t count)
{
    m_database.Run("INSERT INTO inventory (player, product, count) VALUES (?, ?, ?) "
                   "ON CONFLICT DO UPDATE SET count = count + excluded.count",
                   {player, product, count});
    // Removes what is used up: 2 owned and -2 added leave 0, and the row goes. Taking more than
    // the player owns leaves no debt, as a negative count is deleted, too.
    m_database.Run("DELETE FROM inventory WHERE player = ? AND product = ? AND count <= 0", {player, product});
}

// Test and insertion are one statement, so of two calls for the same item just one can return
// true.
bool Books::Claim(int64_t player, const std::string& rule, const std::string& item, int64_t now)
{
    // Returns a row only if the claim is new.
    return !m_database
                .Run("INSERT OR IGNORE INTO claims (player, rule, item, time) VALUES (?, ?, ?, ?) RETURNING 1",
                     {player, rule, item, now})
                .empty();
}

int64_t Books::CountClaims(int64_t player, const std::string& rule)
{
    return m_database.Run("SELECT COUNT(*) FROM claims WHERE player = ? AND rule = ?", {player, rule})[0].Integer(0);
}

int64_t Books::GetLatestClaim(int64_t player, const std::string& rule, int64_t now)
{
    // Claims later than `now` are passed over. If none remain, MAX gives null, and the result is
    // 0.
    return m_database
        .Run("SELECT MAX(time) FROM claims WHERE player = ? AND rule = ? AND time <= ?", {player, rule, now})[0]
        .Integer(0);
}

void Books::DeleteLatestClaim(int64_t player, const std::string& rule)
{
    // LIMIT 1 spares other claims made at the same time. Without any claim, the inner query gives
    // null, which matches no row.
    m_database.Run("DELETE FROM claims WHERE rowid = (SELECT rowid FROM claims WHERE player = ? AND rule = ? "
                   "ORDER BY time DESC LIMIT 1)",
                   {player, rule});
}

std::string Books::FindAnswer(int64_t player, const std::string& requestId)
{
    const auto rows =
        m_database.Run("SELECT answer FROM answers WHERE player = ? AND request = ?", {player, requestId});
    return rows.empty() ? "" : rows[0].Text(0);
}

void Books::StoreAnswer(int64_t player, const std::string& requestId, const std::string& answer, int64_t now)
{
    // The primary key allows one answer for each request of a player, so look with `FindAnswer`
    // before storing.
    m_database.Run("INSERT INTO answers (player, request, answer, time) VALUES (?, ?, ?, ?)",
                   {player, requestId, answer, now});
    // Clears old answers of all players, not just this one's, so the table needs no separate
    // cleanup.
    m_database.Run("DELETE FROM answers WHERE time < ?", {now - AnswerLifetime});
}
