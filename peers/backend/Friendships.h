#pragma once

#include <cstdint>
#include <vector>

class Database;

// Who wants whom as a friend. Two who want each other are friends.
class Friendships {
public:
    explicit Friendships(Database& database);

    bool AreFriends(int64_t userId, int64_t other);
    void Invite(int64_t userId, int64_t other);
    // False when there is no invitation.
    bool Accept(int64_t userId, int64_t inviter);
    void Decline(int64_t userId, int64_t inviter);
    // Also takes back an invitation that hasn't been accepted yet.
    void End(int64_t userId, int64_t other);

    std::vector<int64_t> ListFriends(int64_t userId);
    std::vector<int64_t> ListReceived(int64_t userId);
    std::vector<int64_t> ListSent(int64_t userId);

private:
    bool HasInvited(int64_t userId, int64_t other);

    Database& m_database;
};
