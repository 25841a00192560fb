/*
 * Stores chats in three tables: the threads, their members with how far each has read, and the
 * messages. A thread is identified by its set of members, and a message is new to a member if its
 * id is above their `last_read`. `Read` also notes in memory how far it has delivered, and
 * `MarkAsRead` moves `last_read` up to that point. Callers check membership beforehand; the
 * methods here don't.
 */
#include "peers/backend/Chats.h"

#include "peers/backend/Database.h"

#include <algorithm>

using namespace OstrelConnector;

Chats::Chats(Database& database) : m_database(database)
{
    m_database.Run("CREATE TABLE IF NOT EXISTS chats (id INTEGER PRIMARY KEY AUTOINCREMENT, members TEXT UNIQUE)");
    m_database.Run("CREATE TABLE IF NOT EXISTS chat_members (player INTEGER NOT NULL, chat INTEGER NOT NULL, "
                   "last_read INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (player, chat))");
    // Message ids come from one sequence for all threads and only grow, so they give the order of
    // messages and can be compared with `last_read`.
    m_database.Run("CREATE TABLE IF NOT EXISTS chat_messages (id INTEGER PRIMARY KEY AUTOINCREMENT, "
                   "chat INTEGER NOT NULL, author INTEGER NOT NULL, is_system INTEGER NOT NULL, text TEXT NOT NULL, "
                   "time INTEGER NOT NULL)");
    // Serves both the search for a thread's highest id and reading its messages in order.
    m_database.Run("CREATE INDEX IF NOT EXISTS chat_messages_by_chat ON chat_messages (chat, id)");
}

// Sorting and removing duplicates gives each set of members one key: {7, 3, 7} and {3, 7} both
// become [3,7]. `unique` drops only neighbours that are equal, so the sort must come first.
int64_t Chats::FindOrStart(std::vector<int64_t> members)
{
    std::ranges::sort(members);
    members.erase(std::ranges::unique(members).begin(), members.end());
    const std::string key = WriteJson(members);
    const auto rows = m_database.Run("SELECT id FROM chats WHERE members = ?", {key});
    if (!rows.empty()) return rows[0].Integer(0);
    int64_t thread = 0;
    // The thread and its member rows are stored together or not at all. Without its member rows, a
    // thread would be found by its key but be missing from `List`.
    m_database.RunInTransaction([&] {
        m_database.Run("INSERT INTO chats (members) VALUES (?)", {key});
        thread = m_database.LastId();
        for (const int64_t member : members)
            m_database.Run("INSERT INTO chat_members (player, chat) VALUES (?, ?)", {member, thread});
    });
    return thread;
}

std::vector<int64_t> Chats::GetMembers(int64_t thread)
{
    const auto rows = m_database.Run("SELECT members FROM chats WHERE id = ?", {thread});
    return rows.empty() ? std::vector<int64_t>() : ReadJson<std::vector<int64_t>>(rows[0].Text(0)).value();
}

void Chats::Write(int64_t thread, int64_t author, const std::string& message, WrittenBy writtenBy, int64_t now)
{
    // The real author is stored even for messages by the game, because `Read` needs to know in
    // whose name they were written.
    m_database.Run("INSERT INTO chat_messages (chat, author, is_system, text, time) VALUES (?, ?, ?, ?, ?)",
                   {thread, author, int64_t{writtenBy == WrittenBy::Game}, message, now});
}

void Chats::MarkAsRead(int64_t thread, int64_t userId)
{
    // If the backend was restarted after the client's last `Read`, it doesn't know which messages the client has got,
    // and marks all of them.
    const auto delivered = m_lastDelivered.find({thread, userId});
    // If `Read` returned messages up to 12 and message 15 came afterwards, 12 is stored and 15
    // stays unread.
    const int64_t last = delivered == m_lastDelivered.end() ? LastWritten(thread) : delivered->second;
    m_database.Run("UPDATE chat_members SET last_read = ? WHERE player = ? AND chat = ?", {last, userId, thread});
}

int64_t Chats::LastWritten(int64_t thread)
{
    // `MAX` without grouping returns one row even if the thread has no messages, so taking the
    // first row is valid.
    return m_database.Run("SELECT MAX(id) FROM chat_messages WHERE chat = ?", {thread})[0].Integer(0);
}

int64_t Chats::LastRead(int64_t thread, int64_t userId)
{
    const auto rows =
        m_database.Run("SELECT last_read FROM chat_members WHERE player = ? AND chat = ?", {userId, thread});
    // 0 is below every message id, so to someone without a member row all messages by others are
    // new.
    return rows.empty() ? 0 : rows[0].Integer(0);
}

CacheableChatThread Chats::Read(int64_t thread, int64_t userId)
{
    CacheableChatThread read;
    read.ChatThreadId = thread;
    read.MembersList = GetMembers(thread);
    const int64_t lastRead = LastRead(thread, userId);
    bool isOtherUnread = false; // whether the latest message by a player is another's, and unread
    // The order is needed twice: `isOtherUnread` carries over from earlier messages to later ones,
    // and the last row must leave the highest id in `m_lastDelivered`.
    for (const Database::Row& row : m_database.Run(
             "SELECT id, author, is_system, text, time FROM chat_messages WHERE chat = ? ORDER BY id", {thread})) {
        const bool isOwn = row.Integer(1) == userId, isSystem = row.Integer(2) != 0, isNew = row.Integer(0) > lastRead;
        // Say the user has read up to 5. If another player writes 6 and the game writes 7 in the
        // user's name, both are unread. If the user then writes 8, the flag is cleared, and a
        // later game message in their name counts as seen.
        if (!isSystem) isOtherUnread = isNew && !isOwn;
        // The user has seen their own messages. One that the game has written in the user's name is as unread as the
        // latest message by a player.
        const bool isUnread = isOwn ? isOtherUnread : isNew;
        read.MessagesList.push_back({.Message = row.Text(3),
                                     .SenderUserId = isSystem ? ChatThreadMessage::System : row.Integer(1),
                                     .Timestamp = row.Integer(4),
                                     .SeenByRequestingUser = !isUnread});
        // An empty thread leaves no entry, so `MarkAsRead` then falls back on `LastWritten`.
        m_lastDelivered[{thread, userId}] = row.Integer(0); // for `MarkAsRead`
    }
    return read;
}

std::string Chats::GetVersion(int64_t thread, int64_t userId)
{
    // With 12 written and 9 read, this is "12.9". A new message changes the first number, marking
    // as read the second. The dot keeps pairs such as 1, 23 and 12, 3 apart.
    return std::to_string(LastWritten(thread)) + "." + std::to_string(LastRead(thread, userId));
}

std::vector<ChatThreadStripped> Chats::List(int64_t userId)
{
    std::vector<ChatThreadStripped> threads;
    // The subquery fetches the time of the newest message, and keeps threads that have none.
    // Sorting by thread id gives a stable order, so the hash that serves as the list's cache key
    // changes only with the content.
    for (const Database::Row& row : m_database.Run(
             "SELECT chats.id, members, (SELECT time FROM chat_messages WHERE chat = chats.id ORDER BY id DESC LIMIT "
             "1) FROM chat_members JOIN chats ON chats.id = chat WHERE player = ? ORDER BY chats.id",
             {userId}))
        threads.push_back({row.Integer(0), ReadJson<std::vector<int64_t>>(row.Text(1)).value(), row.Integer(2)});
    return threads;
}
