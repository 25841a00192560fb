#pragma once

#include "connector/OstrelCache.h"
#include "services/player/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// The player's friends, and those who may become so.
struct CacheableTWFriendshipList : OstrelConnector::CachedResponse {
    using Users = std::vector<std::shared_ptr<TarnwickUser>>;

    Users users;
    Users pendingFriendshipRequestsReceived;
    Users pendingFriendshipRequestsSent;

    static constexpr const char* Identifier = "friendshipList";
    std::string CacheIdentifier() const override { return Identifier; }
    VIRTUAL_FIELDS(CacheableTWFriendshipList, CachedResponse, users, pendingFriendshipRequestsReceived,
                   pendingFriendshipRequestsSent)
};

struct RequestTarnwickListFriends : OstrelConnector::CacheableRequest<CacheableTWFriendshipList> {
    static constexpr OstrelConnector::APIAttribute Api = {
        .uri = "friends/listFriends",
        .description = "List friends and pending invitations sent to you as well as those sent from you"};
    REQUEST_FIELDS(RequestTarnwickListFriends, CacheableRequest)
};

struct RequestFindFriend : OstrelConnector::Request<TarnwickUser> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "user/findFriend",
                                                          .description = "finds a user from a string (username)"};
    std::shared_ptr<TarnwickUser> user; // with nothing but the name
    REQUEST_FIELDS(RequestFindFriend, Request, user)
};
