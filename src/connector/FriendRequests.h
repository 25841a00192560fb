#pragma once

#include "connector/OstrelCache.h"
#include "connector/Users.h"

#include <cstdint>
#include <vector>

namespace OstrelConnector {

struct OnlineStatus {
    int64_t userId = 0;
    bool online = false;
    int32_t applicationActivityId = 0; // an `OnlineApplicationActivity`
    int64_t timeSinceLastSeen = 0;     // milliseconds
    FIELDS(OnlineStatus, userId, online, applicationActivityId, timeSinceLastSeen)
};

struct OnlineStatusResponse : Response {
    std::vector<OnlineStatus> onlineStatuses;
    VIRTUAL_FIELDS(OnlineStatusResponse, Response, onlineStatuses)
};

// A player's friends, and the invitations that haven't been answered. `TUser` is the game's own user class.
template <std::derived_from<User> TUser>
struct FriendshipListOf : CachedResponse {
    using Users = std::vector<std::shared_ptr<TUser>>;

    Users users; // the friends
    Users pendingFriendshipRequestsReceived;
    Users pendingFriendshipRequestsSent;

    static constexpr const char* Identifier = "friendshipList";
    std::string CacheIdentifier() const override { return Identifier; }
    VIRTUAL_FIELDS(FriendshipListOf, CachedResponse, users, pendingFriendshipRequestsReceived,
                   pendingFriendshipRequestsSent)
};

struct CacheableFriendshipList : FriendshipListOf<User> {
    VIRTUAL_FIELDS(CacheableFriendshipList, FriendshipListOf)
};

struct FriendRequests {
    // What all requests about one other player share.
    struct AboutFriend : Request<Response> {
        explicit AboutFriend(int64_t friendUserId) : FriendUserId(friendUserId) {}
        int64_t FriendUserId;
        VIRTUAL_FIELDS(AboutFriend, Request, ("friendUserId", FriendUserId))
    };

    struct RequestInviteToFriendship : AboutFriend {
        static constexpr APIAttribute Api = {.uri = "friends/inviteFriend",
                                             .description = "Send friendship invitation to other user - you will not "
                                                            "be friends until invite accepted"};
        explicit RequestInviteToFriendship(int64_t friendUserId = 0) : AboutFriend(friendUserId) {}
        REQUEST_FIELDS(RequestInviteToFriendship, AboutFriend)
    };

    struct RequestAcceptFriendshipInvite : AboutFriend {
        static constexpr APIAttribute Api = {.uri = "friends/acceptInvite",
                                             .description = "Accept friendship invitation"};
        explicit RequestAcceptFriendshipInvite(int64_t friendUserId = 0) : AboutFriend(friendUserId) {}
        REQUEST_FIELDS(RequestAcceptFriendshipInvite, AboutFriend)
    };

    struct RequestDeclineFriendshipInvite : AboutFriend {
        static constexpr APIAttribute Api = {.uri = "friends/declineInvite",
                                             .description = "Decline friendship invitation"};
        explicit RequestDeclineFriendshipInvite(int64_t friendUserId = 0) : AboutFriend(friendUserId) {}
        REQUEST_FIELDS(RequestDeclineFriendshipInvite, AboutFriend)
    };

    struct RequestTerminateFriendship : AboutFriend {
        static constexpr APIAttribute Api = {.uri = "friends/terminateFriendship",
                                             .description = "Terminate friendship"};
        explicit RequestTerminateFriendship(int64_t friendUserId = 0) : AboutFriend(friendUserId) {}
        REQUEST_FIELDS(RequestTerminateFriendship, AboutFriend)
    };

    struct RequestListFriends : CacheableRequest<CacheableFriendshipList> {
        static constexpr APIAttribute Api = {
            .uri = "friends/listFriends",
            .description = "List friends and pending invitations sent to you as well as those sent from you"};
        REQUEST_FIELDS(RequestListFriends, CacheableRequest)
    };

    struct RequestCheckOnlineStatusForUsers : Request<OnlineStatusResponse> {
        static constexpr APIAttribute Api = {.uri = "friends/checkOnlineStatus",
                                             .description = "Check online status for a list of userIds"};
        std::vector<int64_t> FriendsToCheck;
        REQUEST_FIELDS(RequestCheckOnlineStatusForUsers, Request, ("friendsToCheck", FriendsToCheck))
    };
};

} // namespace OstrelConnector
