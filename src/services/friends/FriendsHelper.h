#pragma once

#include "services/friends/FriendsRequests.h"

#include <cstdint>
#include <string>
#include <string_view>

// Questions of the screens about friends. The lists may be null.
class FriendsHelper {
public:
    // Whether the user is a friend, has invited the player or has been invited.
    static bool IsUserInFriendLists(const CacheableTWFriendshipList* list, std::string_view userId);
    static bool IsUserInFriendLists(const CacheableTWFriendshipList* list, const TarnwickUser& user);
    // Whether the user is a friend, not just invited.
    static bool IsUserCompleteFriends(const CacheableTWFriendshipList* list, int64_t userId);

    static bool PlaysThisGame(const TarnwickUser& user);

    // Whether the friend has been online since they were nudged. `nudgeTime` is in ticks.
    static bool HasSeenNudge(int64_t nudgeTime, int64_t millisecondsSinceLastSeen);

    static std::string GetOnlineGameText(OnlineApplicationActivity activity);
    static std::string GetOfflineGameText(int64_t millisecondsSinceLastSeen);
};
