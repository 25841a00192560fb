#include "peers/backend/Players.h"

#include "connector/Times.h"
#include "peers/backend/TypedCode.h"
#include "peers/realtime/SystemRandom.h"
#include "platform/crypto/Crypto.h"
#include "platform/crypto/Encoding.h"
#include "platform/json/Record.h"
#include "platform/text/Guid.h"
#include "platform/text/Text.h"

#include <algorithm>

namespace {

constexpr int64_t MinFirstId = 1'000'000;
constexpr size_t AccountTokenLength = 9; // the game's input field takes no more

// The ids of this game, in production and in staging. The friends page shows only players of these applications.
const std::vector<int32_t> Applications{15, 17};

// Returns the text by which `FindByName` finds the player: the name in capitals, and the number behind it. Names such
// as "auto12", which the backend has given, have no number.
std::string NameKey(const TarnwickUser& user)
{
    const std::string name = ToUpperCase(user.username.value_or(""));
    return user.userNameDigitTag ? name + "#" + *user.userNameDigitTag : name;
}

} // namespace

int64_t Players::RandomFirstId() { return MinFirstId + SystemRandom(); }

Players::Players(const std::filesystem::path& file, int64_t firstId) : m_database(file), m_firstId(firstId)
{
    m_database.Run("CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY AUTOINCREMENT, username TEXT UNIQUE, "
                   "password TEXT, record TEXT NOT NULL, seen INTEGER, activity INTEGER)");
    m_database.Run("CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, player INTEGER NOT NULL)");
    m_database.Run("CREATE TABLE IF NOT EXISTS sessions (session TEXT PRIMARY KEY, player INTEGER NOT NULL)");
    m_database.Run("CREATE TABLE IF NOT EXISTS documents (player INTEGER NOT NULL, type TEXT NOT NULL, "
                   "data TEXT NOT NULL, PRIMARY KEY (player, type))");
    m_database.Run("CREATE TABLE IF NOT EXISTS account_tokens (token TEXT PRIMARY KEY, player INTEGER NOT NULL, "
                   "expiration INTEGER NOT NULL)");

    // In databases of version 0, names are stored as typed. `Update` stores their `NameKey`.
    if (m_database.Run("PRAGMA user_version")[0].Integer(0) >= 1) return;
    m_database.RunInTransaction([&] {
        for (const Database::Row& row : m_database.Run("SELECT id FROM players"))
            Update(row.Integer(0), *ReadFull(row.Integer(0)));
        m_database.Run("PRAGMA user_version = 1");
    });
}

int64_t Players::Create(const std::string& deviceId)
{
    int64_t id = 0;
    m_database.RunInTransaction([&] {
        const int64_t last = GetLastId();
        // Backends of earlier versions all counted from 1. New players get ids beyond that range, so that the ids
        // differ between backends.
        id = last < MinFirstId ? std::max(last + 1, m_firstId) : last + 1;
        CreateWithId(id, deviceId);
    });
    return id;
}

void Players::CreateWithId(int64_t userId, const std::string& deviceId)
{
    m_database.RunInTransaction([&] {
        m_database.Run("INSERT INTO players (id, record) VALUES (?, '{}')", {userId});
        TarnwickUser user;
        user.username = "auto" + std::to_string(userId);
        Update(userId, user);
        LinkDevice(userId, deviceId);
    });
}

// Returns the highest id that was ever given, also if that player has been deleted. 0 if there was none.
int64_t Players::GetLastId()
{
    const auto rows = m_database.Run("SELECT seq FROM sqlite_sequence WHERE name = 'players'");
    return rows.empty() ? 0 : rows[0].Integer(0);
}

int64_t Players::FindByDevice(const std::string& deviceId)
{
    const auto rows = m_database.Run("SELECT player FROM devices WHERE device = ?", {deviceId});
    return rows.empty() ? 0 : rows[0].Integer(0);
}

int64_t Players::FindByName(const std::string& username)
{
    const std::string key = ToUpperCase(username);
    auto rows = m_database.Run("SELECT id FROM players WHERE username = ?", {key});
    // If the number was left out, only one player may have the name. This finds every "NAME#…", as "$" follows "#".
    if (rows.empty())
        rows = m_database.Run("SELECT id FROM players WHERE username > ? AND username < ?", {key + "#", key + "$"});
    return rows.size() == 1 ? rows[0].Integer(0) : 0;
}

int64_t Players::FindBySession(std::string_view session)
{
    const auto rows = m_database.Run("SELECT player FROM sessions WHERE session = ?", {std::string(session)});
    return rows.empty() ? 0 : rows[0].Integer(0);
}

std::shared_ptr<TarnwickUser> Players::ReadPublic(int64_t userId)
{
    const auto user = ReadFull(userId);
    if (!user) return nullptr;
    auto shown = std::make_shared<TarnwickUser>();
    static_cast<OstrelConnector::User&>(*shown) = *user; // leaves out the e-mail address and the like
    shown->publicClientReadWriteState = user->publicClientReadWriteState;
    shown->applications = Applications;
    return shown;
}

std::shared_ptr<TarnwickUser> Players::LogIn(int64_t userId)
{
    auto user = ReadFull(userId);
    if (!user) return nullptr;
    user->session = ToHex(Crypto::RandomBytes(16));
    AddSession(userId, *user->session);
    return user;
}

void Players::AddSession(int64_t userId, const std::string& session)
{
    m_database.Run("INSERT INTO sessions (session, player) VALUES (?, ?)", {session, userId});
}

void Players::Update(int64_t userId, const TarnwickUser& user)
{
    TarnwickUser record = user;
    // These have tables or columns of their own.
    record.password = record.session = record.deviceId = record.publicClientReadState =
        record.publicClientReadWriteState = {};
    record.inventory.reset();
    const Database::Value key = record.username ? Database::Value(NameKey(record)) : nullptr;
    m_database.Run("UPDATE players SET username = ?, record = ? WHERE id = ?", {key, WriteJson(record), userId});
    if (user.password) m_database.Run("UPDATE players SET password = ? WHERE id = ?", {*user.password, userId});
}

bool Players::HasPassword(int64_t userId, const std::string& hash)
{
    return !hash.empty() &&
           !m_database.Run("SELECT 1 FROM players WHERE id = ? AND password = ?", {userId, hash}).empty();
}

void Players::LinkDevice(int64_t userId, const std::string& deviceId)
{
    if (deviceId.empty()) return;
    m_database.Run("INSERT OR REPLACE INTO devices (device, player) VALUES (?, ?)", {deviceId, userId});
}

void Players::SetPresence(int64_t userId, int64_t now, int64_t activity)
{
    m_database.Run("UPDATE players SET seen = ?, activity = ? WHERE id = ?", {now, activity, userId});
}

Players::Presence Players::GetPresence(int64_t userId)
{
    const auto rows = m_database.Run("SELECT seen, activity FROM players WHERE id = ?", {userId});
    return rows.empty() ? Presence() : Presence{rows[0].Integer(0), rows[0].Integer(1)};
}

std::optional<std::string> Players::ReadDocument(int64_t userId, const std::string& type)
{
    const auto rows = m_database.Run("SELECT data FROM documents WHERE player = ? AND type = ?", {userId, type});
    return rows.empty() ? std::nullopt : std::optional(rows[0].Text(0));
}

void Players::WriteDocument(int64_t userId, const std::string& type, const std::string& data)
{
    m_database.Run("INSERT OR REPLACE INTO documents (player, type, data) VALUES (?, ?, ?)", {userId, type, data});
}

Players::AccountToken Players::MakeAccountToken(int64_t userId, int64_t now)
{
    const AccountToken made{RandomTypedCode(AccountTokenLength), now + 10 * Times::MillisecondsPerMinute};
    m_database.Run("DELETE FROM account_tokens WHERE player = ? OR expiration < ?", {userId, now});
    m_database.Run("INSERT INTO account_tokens (token, player, expiration) VALUES (?, ?, ?)",
                   {made.token, userId, made.expiration});
    return made;
}

int64_t Players::RedeemAccountToken(const std::string& token, const std::string& requestId, int64_t now)
{
    // A used code is stored with the id of its request behind it. It then works only for this request, which the client
    // repeats if the answer was lost. Nobody can use the longer text as a code, since the length is checked first.
    if (token.size() != AccountTokenLength) return 0;
    const std::string redeemed = token + " " + (requestId.empty() ? NewGuid() : requestId);
    const auto rows =
        m_database.Run("UPDATE account_tokens SET token = ?1 WHERE token IN (?1, ?2) AND expiration >= ?3 "
                       "RETURNING player",
                       {redeemed, token, now});
    return rows.empty() ? 0 : rows[0].Integer(0);
}

std::shared_ptr<TarnwickUser> Players::ReadFull(int64_t userId)
{
    const auto rows = m_database.Run("SELECT record FROM players WHERE id = ?", {userId});
    if (rows.empty()) return nullptr;
    auto user = std::make_shared<TarnwickUser>(ReadJson<TarnwickUser>(rows[0].Text(0)).value_or(TarnwickUser()));
    user->userId = userId;
    user->publicClientReadState = ReadDocument(userId, PublicReadDocument);
    user->publicClientReadWriteState = ReadDocument(userId, PublicReadWriteDocument);
    user->inventory = m_books.GetInventory(userId);
    return user;
}
