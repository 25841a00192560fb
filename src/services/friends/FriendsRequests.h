#pragma once

#include "connector/FriendRequests.h"
#include "services/player/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// Friend lists and requests with the game's own user class instead of the backend's.
struct CacheableTWFriendshipList : OstrelConnector::FriendshipListOf<TarnwickUser> {
    VIRTUAL_FIELDS(CacheableTWFriendshipList, FriendshipListOf)
};

struct RequestTarnwickListFriends : OstrelConnector::CacheableRequest<CacheableTWFriendshipList> {
    static constexpr OstrelConnector::APIAttribute Api = OstrelConnector::FriendRequests::RequestListFriends::Api;
    REQUEST_FIELDS(RequestTarnwickListFriends, CacheableRequest)
};

struct RequestFindFriend : OstrelConnector::Request<TarnwickUser> {
    static constexpr OstrelConnector::APIAttribute Api = {.uri = "user/findFriend",
                                                          .description = "finds a user from a string (username)"};
    std::shared_ptr<TarnwickUser> user; // with nothing but the name
    REQUEST_FIELDS(RequestFindFriend, Request, user)
};
