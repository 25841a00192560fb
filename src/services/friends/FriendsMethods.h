#pragma once

#include <cstdint>
#include <memory>

struct TarnwickUser;

class FriendsMethods {
public:
    // Keeps the last few, the latest first.
    static void AddRecentOpponent(const TarnwickUser& user);
    // Not built yet: none when it isn't known to be a friend.
    static std::shared_ptr<TarnwickUser> GetUserFromFriendList(int64_t userId) { return nullptr; }
};
