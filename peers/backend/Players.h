#pragma once

#include "peers/backend/Books.h"
#include "peers/backend/Database.h"
#include "services/player/TarnwickUser.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The players' accounts and documents, in the backend's database.
class Players {
public:
    // The two types of documents that all players may read. Only the backend writes the first, which holds the
    // experience; only the player's client writes the second.
    static constexpr const char* PublicReadDocument = "public_client_read_type";
    static constexpr const char* PublicReadWriteDocument = "public_client_read_write_type";

    // Returns a random id for the first player of a new backend; the others count on from there. Ids should differ
    // between backends: a game that has used two of them would otherwise mistake one player for another.
    static int64_t RandomFirstId();

    Players(const std::filesystem::path& file, int64_t firstId);

    // Adds a player who can log in from this device, and is named after the id, such as "auto12". Returns the id.
    int64_t Create(const std::string& deviceId);
    // Restores a player who had this id before the database was lost. Otherwise like `Create`.
    void CreateWithId(int64_t userId, const std::string& deviceId);
    bool HasHadPlayers() { return GetLastId() != 0; } // also true if all of them have been deleted

    // Like the other `Find` functions, returns the player's id, or 0 if there is none.
    int64_t FindByDevice(const std::string& deviceId);
    // Finds "Anna#4711", and also "Anna" if only one player has that name. Ignores case.
    int64_t FindByName(const std::string& username);
    int64_t FindBySession(std::string_view session);

    // Returns what other players may see. Like the next two functions, returns null for an unknown id.
    std::shared_ptr<TarnwickUser> ReadPublic(int64_t userId);
    // Returns all that the player may see.
    std::shared_ptr<TarnwickUser> ReadFull(int64_t userId);
    // Starts a new session, and returns the same as `ReadFull` with that session.
    std::shared_ptr<TarnwickUser> LogIn(int64_t userId);
    void AddSession(int64_t userId, const std::string& session);
    // Replaces the player's record: name, avatars, e-mail address and the like. The password stays if `user` has none.
    void Update(int64_t userId, const TarnwickUser& user);

    bool HasPassword(int64_t userId, const std::string& hash);
    void LinkDevice(int64_t userId, const std::string& deviceId);
    void SetPresence(int64_t userId, int64_t now, int64_t activity);
    struct Presence {
        int64_t seen = 0;     // milliseconds since 1970; 0: never
        int64_t activity = 0; // an `OnlineApplicationActivity`, as of the client's last request
    };
    Presence GetPresence(int64_t userId);

    // Documents are JSON texts. A player has one of each type, such as `PublicReadDocument`.
    std::optional<std::string> ReadDocument(int64_t userId, const std::string& type);
    void WriteDocument(int64_t userId, const std::string& type, const std::string& data);

    // A code with which the player can log in on another device, once and within ten minutes.
    struct AccountToken {
        std::string token;
        int64_t expiration = 0; // milliseconds since 1970
    };
    AccountToken MakeAccountToken(int64_t userId, int64_t now);
    // Returns the id of the player who has got this code, or 0 if it isn't valid. It can't be used again, except by the
    // same request, whose first answer may have been lost.
    int64_t RedeemAccountToken(const std::string& token, const std::string& requestId, int64_t now);

    // For classes that keep tables of their own in the same database.
    Database& GetDatabase() { return m_database; }
    Books& GetBooks() { return m_books; }

private:
    int64_t GetLastId();

    Database m_database;
    const int64_t m_firstId;
    Books m_books{m_database};
};
