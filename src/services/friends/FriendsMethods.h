#pragma once

#include "connector/FriendRequests.h"
#include "connector/RequestObservableHandler.h"
#include "services/friends/FriendsRequests.h"
#include "services/player/TarnwickUserRequests.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// The player's friends, invitations and last opponents. Changes by the player show at once in the cached list, and the
// backend's next list corrects them. Bots can be invited, too, but only this device knows of that.
class FriendsMethods {
public:
    using FriendList = std::shared_ptr<CacheableTWFriendshipList>;
    using FriendListReceiver = OstrelConnector::RequestReceiver<CacheableTWFriendshipList>;
    using Receiver = OstrelConnector::RequestReceiver<OstrelConnector::Response>;
    using UsersReceiver = OstrelConnector::RequestReceiver<ResponseTarnwickUsers>;
    using Observer = OstrelConnector::CachedRequestObservableHandler<RequestTarnwickListFriends>;

    static Event<>& OnFriendsListUpdate();
    static Event<>& OnAcceptFriendInvite();
    static Event<>& OnDeclineFriendInvite();

    // The cached objects themselves: copy them before you filter or sort. The list of friends is null until it has come
    // once.
    static FriendList GetCachedFriendList();
    static std::shared_ptr<ResponseTarnwickUsers> GetCachedBotInvitations();
    static std::shared_ptr<ResponseTarnwickUsers> GetCachedRecentOpponent();
    // Null if the user isn't a friend.
    static std::shared_ptr<TarnwickUser> GetUserFromFriendList(int64_t userId);

    // Returns the cached list, and asks the backend for a newer one, which the receiver gets.
    static FriendList RequestListFriends(FriendListReceiver receiver = nullptr);
    // The caller keeps the returned observer and ticks it every frame.
    static std::unique_ptr<Observer> ObservableHandlerListFriends(FriendListReceiver receiver = nullptr,
                                                                  std::optional<float> intervalInSeconds = {});

    // Each changes the cached list at once, and returns it.
    static FriendList InviteFriendToFriendship(const std::shared_ptr<TarnwickUser>& user, Receiver receiver = nullptr);
    static FriendList AcceptFriendshipInvite(int64_t userId, Receiver receiver = nullptr);
    static FriendList DeclineFriendshipInvite(int64_t userId, Receiver receiver = nullptr);
    static FriendList RequestTerminateFriendship(const TarnwickUser& user, Receiver receiver = nullptr);

    // Finds a user by name and tag: "Anna#4711".
    static void FindFriend(const std::string& username, OstrelConnector::RequestReceiver<TarnwickUser> receiver);
    static void
    RequestCheckOnlineStatusForUsers(std::vector<int64_t> userIds,
                                     OstrelConnector::RequestReceiver<OstrelConnector::OnlineStatusResponse> receiver);

    // ---- the last opponents ----

    // Puts the user first in the list. The caller saves the player's document.
    static void AddRecentOpponent(const TarnwickUser& user);
    static void RemoveUserFromRecentOpponent(const TarnwickUser& user);
    // Reads the users with these ids, and passes them on in the order of the ids. Doesn't call the receiver if the
    // backend refuses.
    static void RequestRecentOpponent(const std::vector<std::string>& ids, UsersReceiver receiver);
    // The user's id in the player's document: "4711" or, for a bot, "Bot_Alva".
    static std::string GetRecentOpponentId(const TarnwickUser& user);

    // These compare users by their ids. Bots share one id, and are told apart by their names.
    static bool IsSame(const TarnwickUser& a, const TarnwickUser& b);
    static bool Contains(const CacheableTWFriendshipList::Users& users, const TarnwickUser& user);
    static void Remove(CacheableTWFriendshipList::Users& users, const TarnwickUser& user);
};
