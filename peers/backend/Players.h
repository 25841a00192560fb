#pragma once

#include "peers/backend/Books.h"
#include "peers/backend/Database.h"
#include "services/player/TarnwickUser.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The players and their documents, as the backend keeps them.
class Players {
public:
    // Documents that everybody may see: what only the backend writes, and what only the player's client does.
    static constexpr const char* PublicReadDocument = "public_client_read_type";
    static constexpr const char* PublicReadWriteDocument = "public_client_read_write_type";

    // Draws the first id of a new backend's players. A game that plays on two backends would otherwise take players
    // with the same id for one.
    static int64_t RandomFirstId();

    Players(const std::filesystem::path& file, int64_t firstId);

    // A new player with a name of the backend's choice, who is known by the device from now on.
    int64_t Create(const std::string& deviceId);
    // The same with an id that is known already, for a database that never had a player.
    void CreateWithId(int64_t userId, const std::string& deviceId);
    bool HasHadPlayers() { return GetLastId() != 0; }
    // 0 when there is none.
    int64_t FindByDevice(const std::string& deviceId);
    // "Anna#4711", in any case of letters; also "Anna" while there is only one.
    int64_t FindByName(const std::string& username);
    int64_t FindBySession(std::string_view session);

    // As other players may see them; null for an unknown id.
    std::shared_ptr<TarnwickUser> ReadPublic(int64_t userId);
    // With what only the player may know, and a new session.
    std::shared_ptr<TarnwickUser> LogIn(int64_t userId);
    void AddSession(int64_t userId, const std::string& session);
    // The same without a session; null for an unknown id.
    std::shared_ptr<TarnwickUser> ReadFull(int64_t userId);
    // Takes the name, avatars and the like from the record.
    void Update(int64_t userId, const TarnwickUser& user);

    bool HasPassword(int64_t userId, const std::string& hash);
    void LinkDevice(int64_t userId, const std::string& deviceId);
    void SetPresence(int64_t userId, int64_t now, int64_t activity);
    struct Presence {
        int64_t seen = 0;     // milliseconds since 1970; 0: never
        int64_t activity = 0; // an `OnlineApplicationActivity`, as the client last told it
    };
    Presence GetPresence(int64_t userId);

    // JSON texts by type: "private_client_read_write_type" and the like.
    std::optional<std::string> ReadDocument(int64_t userId, const std::string& type);
    void WriteDocument(int64_t userId, const std::string& type, const std::string& data);

    // A code that stands for the player for ten minutes, until a request takes it.
    struct AccountToken {
        std::string token;
        int64_t expiration = 0; // milliseconds since 1970
    };
    AccountToken MakeAccountToken(int64_t userId, int64_t now);
    // 0 when it stands for nobody. The same request may take it again, since its answer may get lost.
    int64_t RedeemAccountToken(const std::string& token, const std::string& requestId, int64_t now);

    // For endpoints with tables of their own.
    Database& GetDatabase() { return m_database; }
    Books& GetBooks() { return m_books; }

private:
    int64_t GetLastId();

    Database m_database;
    const int64_t m_firstId;
    Books m_books{m_database};
};
