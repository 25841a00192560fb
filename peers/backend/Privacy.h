#pragma once

#include "connector/PrivacyRequests.h"
#include "connector/Times.h"
#include "peers/backend/Database.h"
#include "words/Language.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <limits>
#include <mutex>
#include <string>

class Backend;

// Players may ask for a copy of all their data, and for its deletion. In every table that has a column "player", this
// class finds their rows by itself. Data of players in any other place has to be added to `ReadAll` and `DeletePlayer`.
class Privacy {
public:
    static constexpr int64_t Week = 7 * Times::MillisecondsPerDay;

    struct Rules {
        // The folder for e-mails to players, which another program sends. If empty, players can't ask for a copy.
        std::filesystem::path outbox;
        // In milliseconds:
        int64_t forgetsAfter = Week; // between a player's request and the deletion, which they can cancel until then
        int64_t passwordShownFor = Week; // how long the player can see the password of their copy
    };
    Privacy(Database& database, Rules rules);

    OstrelConnector::PrivacyResponse GetStatus(int64_t player, int64_t now);
    // Puts an e-mail with the copy into the outbox. The copy is locked with a password, which the player gets only by
    // `GetStatus`. `lock` is the backend's, and is released while the copy is packed.
    void RequestCopy(int64_t player, const std::string& email, Language language, int64_t now,
                     std::unique_lock<std::mutex>& lock);
    void RequestRemoval(int64_t player, int64_t now);
    void CancelRemoval(int64_t player);

    // Deletes the players who have asked for it long enough ago. Those who are playing now are deleted at a later call.
    void DeleteDuePlayers(int64_t now, const std::function<bool(int64_t player)>& isPlaying);

private:
    void DeletePlayer(int64_t player);
    std::vector<std::string> ListPlayerTables();
    std::string ReadRows(const std::string& table, const std::string& condition, int64_t player);
    std::string ReadAll(int64_t player);
    std::filesystem::path EmailPath(int64_t player) const;
    void UpdateNextRemoval();

    Database& m_database;
    const Rules m_rules;
    std::mutex m_packing; // held while a copy is packed, as all of them are written to the same file first
    int64_t m_nextRemoval = std::numeric_limits<int64_t>::max(); // when the next player is to be deleted
};

void AddPrivacyEndpoints(Backend& backend);
