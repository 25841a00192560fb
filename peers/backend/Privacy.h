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

// What players may ask for about their own data: a copy of all of it, and to be forgotten. Every row whose table has a
// column "player" is theirs; the few other places are named here.
class Privacy {
public:
    static constexpr int64_t Week = 7 * Times::MillisecondsPerDay;

    struct Rules {
        std::filesystem::path outbox; // takes the letters to players, ready to send; empty: there are none
        int64_t forgetsAfter = Week;  // until then they may change their mind
        int64_t copyLastsFor = Week;
    };
    Privacy(Database& database, Rules rules);

    OstrelConnector::PrivacyResponse GetStatus(int64_t player, int64_t now);
    // Puts a letter with the copy into the outbox. The copy opens with a password that only the status contains. The
    // backend's lock is released while it is packed.
    void RequestCopy(int64_t player, const std::string& email, Language language, int64_t now,
                     std::unique_lock<std::mutex>& lock);
    void RequestRemoval(int64_t player, int64_t now);
    void CancelRemoval(int64_t player);

    // Forgets those whose time has come, unless they are busy just now.
    void DeleteDuePlayers(int64_t now, const std::function<bool(int64_t player)>& isBusy);

private:
    void DeletePlayer(int64_t player);
    std::vector<std::string> ListPlayerTables();
    std::string Read(const std::string& table, const std::string& condition, int64_t player);
    std::string ReadAll(int64_t player);
    std::filesystem::path EmailPath(int64_t player) const;
    void UpdateNextRemoval();

    Database& m_database;
    const Rules m_rules;
    std::mutex m_packing; // one letter at a time
    int64_t m_nextRemoval = std::numeric_limits<int64_t>::max();
};

void AddPrivacyEndpoints(Backend& backend);
