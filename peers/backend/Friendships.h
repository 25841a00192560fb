#pragma once

#include <cstdint>
#include <vector>

class Database;

// Friendships, and the invitations to them. Two players who have invited each other are friends.
class Friendships {
public:
    explicit Friendships(Database& database);

    bool AreFriends(int64_t userId, int64_t other);
    void Invite(int64_t userId, int64_t other);
    // Returns false if there is no invitation.
    bool Accept(int64_t userId, int64_t inviter);
    void Decline(int64_t userId, int64_t inviter);
    // Ends the friendship, or withdraws the user's invitation if it hasn't been accepted yet.
    void End(int64_t userId, int64_t other);

    std::vector<int64_t> ListFriends(int64_t userId);
    std::vector<int64_t> ListReceived(int64_t userId); // who have invited the user, and wait for an answer
    std::vector<int64_t> ListSent(int64_t userId);     // whom the user has invited, without an answer so far

private:
    bool HasInvited(int64_t userId, int64_t other);

    Database& m_database;
};
