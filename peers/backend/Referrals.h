#pragma once

#include <cstdint>
#include <map>
#include <string>

class Database;

// Invitations to the game, by a link that players send to others. When somebody opens the link, their address is
// remembered: the next new player from there counts as invited, once they have played a match.
class Referrals {
public:
    explicit Referrals(Database& database);

    // Returns the code in the player's link. It never changes.
    std::string GetCode(int64_t player);
    // Somebody at this address has opened the link. Returns false if nobody has this code.
    bool OnLinkOpened(const std::string& code, const std::string& address, int64_t now);
    // If somebody at this address has opened a link in the last 24 hours, notes who has invited the new player.
    void OnNewPlayer(int64_t player, const std::string& address, int64_t now);
    // Returns who has invited the player, or 0. Each invitation counts once: the next call returns 0.
    int64_t RedeemInvitation(int64_t player);

private:
    struct OpenedLink {
        int64_t inviter = 0;
        int64_t time = 0; // milliseconds since 1970
    };

    Database& m_database;
    std::map<std::string, OpenedLink> m_openedLinks; // by the address from which they were opened
};
