#pragma once

#include "services/friends/FriendsRequests.h"

#include <cstdint>
#include <string>
#include <string_view>

// What the screens ask of the lists of friends. The lists may be null.
class FriendsHelper {
public:
    // Friends and both kinds of invitations.
    static bool IsUserInFriendLists(const CacheableTWFriendshipList* list, std::string_view userId);
    static bool IsUserInFriendLists(const CacheableTWFriendshipList* list, const TarnwickUser& user);
    static bool IsUserCompleteFriends(const CacheableTWFriendshipList* list, int64_t userId);

    static bool PlaysThisGame(const TarnwickUser& user);

    // Whether the friend has been here after they were nudged. The nudge's time is in ticks.
    static bool HasSeenNudge(int64_t nudgeTime, int64_t millisecondsSinceLastSeen);

    static std::string GetOnlineGameText(OnlineApplicationActivity activity);
    static std::string GetOfflineGameText(int64_t millisecondsSinceLastSeen);
};
