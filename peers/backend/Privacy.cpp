/*
 * Packs a player's rows and pictures into a locked archive inside an e-mail file, and erases
 * players once their waiting time is over. One row per player in the table `privacy` carries both
 * requests: the methods for copies and removals write it, `GetStatus` turns it into the reply, and
 * `DeleteDuePlayers` acts on it. `m_nextRemoval` caches the earliest due time, so a change to the
 * column `forgotten` has to be followed by `UpdateNextRemoval`. `RequestCopy` reads the database
 * before it gives up the backend's lock, and writes to it after taking the lock back.
 */
#include "peers/backend/Privacy.h"

#include "helpcentre/StringExtension.h"
#include "peers/backend/Backend.h"
#include "peers/backend/FreeProducts.h"
#include "peers/backend/HelpDesk.h"
#include "peers/backend/TypedCode.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/crypto/LockedArchive.h"
#include "platform/log/Debug.h"
#include "ui/texts/LanguageSelection.h"

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <system_error>

using namespace OstrelConnector;

namespace {

// The columns that a copy of a player's data leaves out. Pictures are added as files. The others are secrets, which
// nobody else who reads the e-mail may get.
constexpr std::string_view OmittedColumns[] = {"password", "device", "session", "token", "upload", "picture"};

// The ids of the player's chats, for SQL. A chat belongs to all of its members, and is deleted with the first of them.
constexpr std::string_view ChatsOfPlayer = "(SELECT chat FROM chat_members WHERE player = ?)";

// The hyphens belong to the password: the same text locks the archive and is later shown by
// `GetStatus`.
std::string MakePassword() { return RandomTypedCode(4) + '-' + RandomTypedCode(4) + '-' + RandomTypedCode(4); }

// MIME allows 76 characters in a line of Base64.
std::string WrapLines(std::string_view text)
{
    // A text of 100 characters becomes a line of 76 and one of 24. The last line gets a line break
    // too, so that `WriteEmail` can put a boundary right behind it.
    std::string lines;
    for (; !text.empty(); text.remove_prefix(std::min<size_t>(text.size(), 76)))
        lines.append(text.substr(0, 76)).append("\r\n");
    return lines;
}

std::string WriteEmail(const std::string& recipient, const HelpDesk::CopyEmail& texts, std::string_view attachment)
{
    // Base64 has no hyphen, so no line of the encoded parts can be taken for a boundary line. The
    // last boundary has another "--" behind it, which ends the message.
    const std::string boundary = ToHex(Crypto::RandomBytes(16)), boundaryLine = "--" + boundary;
    return "To: " + recipient + "\r\nSubject: =?utf-8?B?" + ToBase64(texts.subject) +
           "?=\r\nMIME-Version: 1.0\r\nContent-Type: multipart/mixed; boundary=\"" + boundary + "\"\r\n\r\n" +
           boundaryLine + "\r\nContent-Type: text/plain; charset=utf-8\r\nContent-Transfer-Encoding: base64\r\n\r\n" +
           WrapLines(ToBase64(texts.text)) + boundaryLine +
           "\r\nContent-Type: application/zip\r\nContent-Transfer-Encoding: base64\r\n"
           "Content-Disposition: attachment; filename=\"tarnwick.zip\"\r\n\r\n" +
           WrapLines(ToBase64(attachment)) + boundaryLine + "--\r\n";
}

} // namespace

Privacy::Privacy(Database& database, Rules rules) : m_database(database), m_rules(std::move(rules))
{
    // copied: when the player last asked for a copy. forgotten: when the player is to be deleted; null if they haven't
    // asked for it.
    m_database.Run("CREATE TABLE IF NOT EXISTS privacy (player INTEGER PRIMARY KEY, email TEXT, password TEXT, "
                   "copied INTEGER, forgotten INTEGER)");
    // The table may hold requests from before a restart, while `m_nextRemoval` starts at its
    // maximum.
    UpdateNextRemoval();
}

PrivacyResponse Privacy::GetStatus(int64_t player, int64_t now)
{
    PrivacyResponse response;
    const auto rows =
        m_database.Run("SELECT email, password, copied, forgotten FROM privacy WHERE player = ?", {player});
    if (rows.empty()) return response;
    // The row may exist just for a removal, so a copy counts as requested only if there is an
    // e-mail address.
    if (!rows[0].Text(0).empty()) {
        auto& copy = *(response.dataRequestStatus = std::make_shared<DataDumpRequestStatus>());
        // With the default of a week, which is 604,800,000 ms, a copy made at 1,000,000,000 shows
        // its password until 1,604,799,999 and is expired one millisecond later.
        const bool isAvailable = now < rows[0].Integer(2) + m_rules.passwordShownFor;
        copy.userId = player;
        copy.email = rows[0].Text(0);
        copy.state = isAvailable ? "READY" : "EXPIRED";
        if (isAvailable) copy.password = rows[0].Text(1);
    }
    // The state stays pending after the due time if the player is still playing, as the row
    // remains until `DeletePlayer` succeeds.
    if (rows[0].Integer(3) != 0) {
        auto& removal = *(response.dataRemovalStatus = std::make_shared<DataRemovalRequestStatus>());
        removal.userId = player;
        removal.state = "PENDING";
    }
    return response;
}

void Privacy::RequestCopy(int64_t player, const std::string& email, Language language, int64_t now,
                          std::unique_lock<std::mutex>& lock)
{
    // Both checks come before any change, so a refused request leaves an earlier copy and its
    // password as they were.
    if (!ZelCenterTool::StringExtension::IsValidEmail(email)) throw BackendError(ServerError::INVALID_EMAIL_FORMAT);
    if (m_rules.outbox.empty()) {
        Debug::LogError("can't write a player's copy of their data: this server has no folder for e-mails");
        throw BackendError(ServerError::SENDING_EMAIL_FAILED, "this server has no folder for e-mails");
    }

    // From here to the unlocking, everything is read into memory, so that the packing needs no
    // database.
    const std::string password = MakePassword();
    std::vector<std::pair<std::string, std::string>> files{{"tarnwick.json", ReadAll(player)}};
    for (const Database::Row& row : m_database.Run("SELECT picture FROM pictures WHERE player = ?", {player}))
        files.emplace_back("picture.jpg", row.Text(0));
    for (const Database::Row& row : m_database.Run("SELECT name, picture FROM images WHERE player = ?", {player}))
        files.emplace_back(row.Text(0) + ".jpg", row.Text(1));

    // `m_packing` is taken only after the backend's lock is released. Its holder waits for that
    // lock further down, so a second request that kept the lock while waiting for `m_packing`
    // would block both forever.
    lock.unlock(); // the matches go on meanwhile
    const std::lock_guard packing(m_packing);
    std::filesystem::create_directories(m_rules.outbox);
    // Renamed once it is complete, so that no half e-mail is sent.
    const std::filesystem::path unfinished = m_rules.outbox / ".unfinished";
    const std::string text = WriteEmail(email, HelpDesk::GetCopyEmail(language), LockArchive(files, password));
    std::ofstream file(unfinished, std::ios::binary);
    file << text;
    // Closing writes out what is still buffered, so that a full disk shows in the check below.
    file.close();
    if (!file) {
        Debug::LogError("can't write " + unfinished.string() + ": " + std::generic_category().message(errno));
        throw BackendError(ServerError::SENDING_EMAIL_FAILED, "the e-mail can't be written to the outbox");
    }
    // Renaming and storing the password happen under the lock, so that the e-mail and the password
    // shown by `GetStatus` belong together. The new file replaces an earlier one of this player.
    lock.lock();
    std::filesystem::rename(unfinished, EmailPath(player));

    // On conflict, `forgotten` is left alone: asking for a copy doesn't cancel a removal.
    m_database.Run("INSERT INTO privacy (player, email, password, copied) VALUES (?1, ?2, ?3, ?4) "
                   "ON CONFLICT DO UPDATE SET email = ?2, password = ?3, copied = ?4",
                   {player, email, password, now});
}

void Privacy::RequestRemoval(int64_t player, int64_t now)
{
    // Asking again doesn't prolong the wait.
    m_database.Run("INSERT INTO privacy (player, forgotten) VALUES (?1, ?2) "
                   "ON CONFLICT DO UPDATE SET forgotten = ifnull(forgotten, ?2)",
                   {player, now + m_rules.forgetsAfter});
    // Without this, `DeleteDuePlayers` would go by the old time and could return too early.
    UpdateNextRemoval();
}

void Privacy::CancelRemoval(int64_t player)
{
    // The row itself stays, since it may also describe a copy. A later request finds NULL and
    // starts the full wait again.
    m_database.Run("UPDATE privacy SET forgotten = NULL WHERE player = ?", {player});
    UpdateNextRemoval();
}

void Privacy::DeleteDuePlayers(int64_t now, const std::function<bool(int64_t player)>& isPlaying)
{
    // Spares a query at most calls. While a due player is still playing, `m_nextRemoval` lies in
    // the past, so each call looks again.
    if (now < m_nextRemoval) return;
    for (const Database::Row& row : m_database.Run("SELECT player FROM privacy WHERE forgotten <= ?", {now}))
        try {
            // The `try` is inside the loop, so that one failed deletion doesn't hold up the other
            // players.
            if (!isPlaying(row.Integer(0))) DeletePlayer(row.Integer(0));
        } catch (const std::exception& error) { // such as a full disk; the next request tries again
            Debug::LogException(error);
        }
    UpdateNextRemoval();
}

void Privacy::DeletePlayer(int64_t player)
{
    // Files can't be rolled back, so this comes first: if it fails, the request is still stored
    // and will be repeated. A file that doesn't exist is no error.
    std::filesystem::remove(EmailPath(player));
    m_database.DeleteDamagedFiles(); // they may still contain the player
    // All or nothing, because the request in `privacy` is deleted here as well. After half a
    // deletion, nothing would be left to trigger the rest.
    m_database.RunInTransaction([&] {
        m_database.Run("DELETE FROM chat_messages WHERE chat IN " + std::string(ChatsOfPlayer), {player});
        m_database.Run("DELETE FROM chats WHERE id IN " + std::string(ChatsOfPlayer), {player});
        // Has to be the last of the three, as `ChatsOfPlayer` looks up the chats in this table.
        m_database.Run("DELETE FROM chat_members WHERE chat IN " + std::string(ChatsOfPlayer), {player});
        // The loop below goes by the column "player", so rows that name the player in another
        // column need their own statements.
        m_database.Run("DELETE FROM friend_wishes WHERE friend = ?", {player});
        m_database.Run("DELETE FROM invited WHERE inviter = ?", {player});
        // Whoever has invited the player to the game keeps the claim to a reward, but without the player's id.
        m_database.Run("UPDATE claims SET item = hex(randomblob(8)) WHERE rule = ? AND item = ?",
                       {InvitedFriendsRule, std::to_string(player)});
        // Takes the player's id out of other players' events.
        for (const char* key : {"opponentUserId", "friendUserID"})
            m_database.Run("UPDATE events SET tracks = replace(tracks, ?1, ?2) WHERE instr(tracks, ?1) > 0",
                           {WriteJson(KeyValue{key, std::to_string(player)}), WriteJson(KeyValue{key, "0"})});
        for (const std::string& table : ListPlayerTables())
            m_database.Run("DELETE FROM " + table + " WHERE player = ?", {player});
        // `players` has the column "id" instead, so the loop misses it. SQLite still remembers the
        // highest id, so `Create` doesn't give a deleted one to somebody else.
        m_database.Run("DELETE FROM players WHERE id = ?", {player});
    });
}

// Returns the tables that have a column "player".
std::vector<std::string> Privacy::ListPlayerTables()
{
    std::vector<std::string> tables;
    // Reads the schema at every call, so a new table with this column is copied and deleted
    // without a change here.
    for (const Database::Row& row :
         m_database.Run("SELECT schema.name FROM sqlite_schema AS schema, pragma_table_info(schema.name) AS field "
                        "WHERE schema.type = 'table' AND field.name = 'player' ORDER BY schema.name"))
        tables.push_back(row.Text(0));
    return tables;
}

std::string Privacy::ReadRows(const std::string& table, const std::string& condition, int64_t player)
{
    // Collects pairs of a quoted name and a column. For `privacy` this gives "'player', player,
    // 'email', email, 'copied', copied, 'forgotten', forgotten", without the password.
    std::string fields;
    for (const Database::Row& row : m_database.Run("SELECT name FROM pragma_table_info(?)", {table})) {
        const std::string name = row.Text(0);
        if (std::ranges::find(OmittedColumns, name) == std::end(OmittedColumns))
            fields += (fields.empty() ? "'" : ", '") + name + "', " + name;
    }
    // An aggregate without GROUP BY returns one row even if nothing matches, here with "[]", so
    // the index 0 is valid.
    return m_database
        .Run("SELECT json_group_array(json_object(" + fields + ")) FROM " + table + " WHERE " + condition, {player})[0]
        .Text(0);
}

std::string Privacy::ReadAll(int64_t player)
{
    std::string all = "{\n\"players\": " + ReadRows("players", "id = ?", player);
    for (const std::string& table : ListPlayerTables())
        all += ",\n\"" + table + "\": " + ReadRows(table, "player = ?", player);
    all += ",\n\"friend_wishes_received\": " + ReadRows("friend_wishes", "friend = ?", player);
    // Includes what the other members wrote in these chats.
    all += ",\n\"chat_messages\": " + ReadRows("chat_messages", "chat IN " + std::string(ChatsOfPlayer), player);
    return all + "\n}\n";
}

std::filesystem::path Privacy::EmailPath(int64_t player) const
{
    // The name depends on the player alone, so `DeletePlayer` finds the file without a stored
    // path.
    return m_rules.outbox / (std::to_string(player) + ".eml");
}

void Privacy::UpdateNextRemoval()
{
    // MIN skips NULL: of 500, NULL and 300 it returns 300. Without any request it returns NULL,
    // read as 0, which the next line turns into the maximum. Otherwise a removal would seem due at
    // every call.
    const int64_t next = m_database.Run("SELECT MIN(forgotten) FROM privacy")[0].Integer(0);
    m_nextRemoval = next != 0 ? next : std::numeric_limits<int64_t>::max();
}

void AddPrivacyEndpoints(Backend& backend)
{
    // The handlers keep a reference to this object, so it has to live as long as they can be
    // called. They take the player from the call, not from the request's content.
    Privacy& privacy = backend.GetPrivacy();
    backend.Answer<RequestDataDumpRequest>([&](const RequestDataDumpRequest& request, BackendCall& call) {
        privacy.RequestCopy(call.userId, request.email,
                            LanguageSelection::GetLanguageFromString(request.locale.value_or("")), call.now, call.lock);
        // `RequestCopy` has taken the lock back by now, and the reply already contains the new
        // password.
        return privacy.GetStatus(call.userId, call.now);
    });
    backend.Answer<RequestDataRemovalRequest>([&](const RequestDataRemovalRequest&, BackendCall& call) {
        privacy.RequestRemoval(call.userId, call.now);
        return privacy.GetStatus(call.userId, call.now);
    });
    backend.Answer<CancelDataRemovalRequest>([&](const CancelDataRemovalRequest&, BackendCall& call) {
        privacy.CancelRemoval(call.userId);
        return privacy.GetStatus(call.userId, call.now);
    });
    backend.Answer<GetPrivacyRequestStatusRequest>([&](const GetPrivacyRequestStatusRequest&, BackendCall& call) {
        return privacy.GetStatus(call.userId, call.now);
    });
}
