/*
 * Derives friends, received and sent invitations from one table of directed rows, and caches
 * nothing in memory. The row (1, 2) alone means that player 1 waits for player 2; with (2, 1)
 * beside it, they are friends. The writing methods add or delete such rows, and the three lists
 * sort a player's rows by whether the opposite row exists.
 */
#include "peers/backend/Friendships.h"

#include "peers/backend/Database.h"

#include <string>

namespace {

// `sql` must have one placeholder, for the user, and select the ids as its first column.
std::vector<int64_t> List(Database& database, std::string_view sql, int64_t userId)
{
    std::vector<int64_t> ids;
    for (const Database::Row& row : database.Run(sql, {userId}))
        ids.push_back(row.Integer(0));
    return ids;
}

} // namespace

Friendships::Friendships(Database& database) : m_database(database)
{
    // Each row is an invitation. To accept one is to invite the other player, too: friends have a row each.
    m_database.Run("CREATE TABLE IF NOT EXISTS friend_wishes (player INTEGER NOT NULL, friend INTEGER NOT NULL, "
                   "PRIMARY KEY (player, friend))");
    // The primary key already serves searches by `player`; `ListReceived` searches by `friend`.
    m_database.Run("CREATE INDEX IF NOT EXISTS friend_wishes_received ON friend_wishes (friend, player)");
}

// Looks in one direction only, and stays true after the invitation has been accepted.
bool Friendships::HasInvited(int64_t userId, int64_t other)
{
    return !m_database.Run("SELECT 1 FROM friend_wishes WHERE player = ? AND friend = ?", {userId, other}).empty();
}

bool Friendships::AreFriends(int64_t userId, int64_t other)
{
    return HasInvited(userId, other) && HasInvited(other, userId);
}

void Friendships::Invite(int64_t userId, int64_t other)
{
    // A repeated invitation leaves the existing row alone. If the other player has invited the
    // user already, this row makes them friends without `Accept`.
    m_database.Run("INSERT OR IGNORE INTO friend_wishes (player, friend) VALUES (?, ?)", {userId, other});
}

bool Friendships::Accept(int64_t userId, int64_t inviter)
{
    // Without this check, accepting nothing would send an invitation.
    if (!HasInvited(inviter, userId)) return false;
    Invite(userId, inviter);
    return true;
}

void Friendships::Decline(int64_t userId, int64_t inviter)
{
    if (!HasInvited(userId, inviter)) // otherwise they are friends already, and stay so
        m_database.Run("DELETE FROM friend_wishes WHERE player = ? AND friend = ?", {inviter, userId});
}

void Friendships::End(int64_t userId, int64_t other)
{
    // Must be read before the first deletion, after which it would be false.
    const bool wereFriends = AreFriends(userId, other);
    m_database.RunInTransaction([&] {
        m_database.Run("DELETE FROM friend_wishes WHERE player = ? AND friend = ?", {userId, other});
        // If they weren't friends, the other player's invitation isn't the user's to delete.
        if (wereFriends) m_database.Run("DELETE FROM friend_wishes WHERE player = ? AND friend = ?", {other, userId});
    });
}

std::vector<int64_t> Friendships::ListFriends(int64_t userId)
{
    // With the rows (1, 2), (2, 1) and (1, 3), player 1 has the friend 2 and has sent an
    // invitation to 3, who has received one from 1.
    return List(m_database,
                "SELECT friend FROM friend_wishes AS own WHERE player = ? AND EXISTS "
                "(SELECT 1 FROM friend_wishes WHERE player = own.friend AND friend = own.player)",
                userId);
}

std::vector<int64_t> Friendships::ListReceived(int64_t userId)
{
    return List(m_database,
                "SELECT player FROM friend_wishes AS theirs WHERE friend = ? AND NOT EXISTS "
                "(SELECT 1 FROM friend_wishes WHERE player = theirs.friend AND friend = theirs.player)",
                userId);
}

std::vector<int64_t> Friendships::ListSent(int64_t userId)
{
    return List(m_database,
                "SELECT friend FROM friend_wishes AS own WHERE player = ? AND NOT EXISTS "
                "(SELECT 1 FROM friend_wishes WHERE player = own.friend AND friend = own.player)",
                userId);
}
