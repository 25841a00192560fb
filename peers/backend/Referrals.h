#pragma once

#include <cstdint>
#include <map>
#include <string>

class Database;

// Who has invited whom. When a link is opened, the caller's address is noted: the next new player from there counts as
// invited, once they have played.
class Referrals {
public:
    explicit Referrals(Database& database);

    // The same at every call.
    std::string GetCode(int64_t player);
    // False for an unknown code.
    bool OnLinkOpened(const std::string& code, const std::string& address, int64_t now);
    void OnNewPlayer(int64_t player, const std::string& address, int64_t now);
    // Returns the player by whose link they have come, and forgets it; 0 if there is none.
    int64_t RedeemInvitation(int64_t player);

private:
    struct Followed {
        int64_t inviter = 0;
        int64_t when = 0; // milliseconds since 1970
    };

    Database& m_database;
    std::map<std::string, Followed> m_followed; // by address
};
