/*
 * Links a new player to the one whose link was opened from the same address. Opened links are kept
 * in memory and are lost on a restart, while codes and invitations are in the database. An
 * invitation passes from `OnLinkOpened` through `OnNewPlayer` to `RedeemInvitation`.
 */
#include "peers/backend/Referrals.h"

#include "connector/Times.h"
#include "peers/backend/Database.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"

#include <utility>

Referrals::Referrals(Database& database) : m_database(database)
{
    m_database.Run("CREATE TABLE IF NOT EXISTS referrals (player INTEGER PRIMARY KEY, code TEXT NOT NULL UNIQUE)");
    m_database.Run("CREATE TABLE IF NOT EXISTS invited (player INTEGER PRIMARY KEY, inviter INTEGER NOT NULL)");
}

std::string Referrals::GetCode(int64_t player)
{
    // If the player already has a code, the insert is ignored and the new random one, 12 hex
    // digits, is dropped.
    m_database.Run("INSERT OR IGNORE INTO referrals (player, code) VALUES (?, ?)",
                   {player, ToHex(Crypto::RandomBytes(6))});
    return m_database.Run("SELECT code FROM referrals WHERE player = ?", {player})[0].Text(0);
}

bool Referrals::OnLinkOpened(const std::string& code, const std::string& address, int64_t now)
{
    const auto rows = m_database.Run("SELECT player FROM referrals WHERE code = ?", {code});
    if (rows.empty()) return false;
    // Keeps the map from growing without end.
    std::erase_if(m_openedLinks, [&](const auto& link) { return now - link.second.time > Times::MillisecondsPerDay; });
    // A later link from the same address replaces the earlier one.
    m_openedLinks[address] = {rows[0].Integer(0), now};
    return true;
}

void Referrals::OnNewPlayer(int64_t player, const std::string& address, int64_t now)
{
    const auto found = m_openedLinks.find(address);
    if (found == m_openedLinks.end()) return;
    // Copied, because erasing invalidates `found`. One opened link counts for one new player at
    // most.
    const OpenedLink link = found->second;
    m_openedLinks.erase(found);
    // Inserts nothing if the inviter has been deleted meanwhile.
    if (now - link.time <= Times::MillisecondsPerDay)
        m_database.Run("INSERT INTO invited (player, inviter) SELECT ?, id FROM players WHERE id = ?",
                       {player, link.inviter});
}

int64_t Referrals::RedeemInvitation(int64_t player)
{
    // Reads and deletes in one statement, so an invitation can't be redeemed twice.
    const auto rows = m_database.Run("DELETE FROM invited WHERE player = ? RETURNING inviter", {player});
    return rows.empty() ? 0 : rows[0].Integer(0);
}
