/*
 * Answers the requests about friends: invitations, the lists, who is online, the search by name
 * and the links to invite others. The acting player is taken from the call, and the request names
 * only the other one. `Friendships` keeps who is connected with whom, while the players' public
 * data is read separately by id. The online status joins the last sign of a player with the turn
 * that the match rooms know.
 */
#include "peers/backend/FriendEndpoints.h"

#include "connector/ReferralRequests.h"
#include "peers/backend/Backend.h"
#include "peers/backend/CacheKeys.h"
#include "peers/backend/FreeProducts.h"
#include "peers/realtime/RealtimeServers.h"
#include "services/friends/FriendsRequests.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr int64_t OnlineTimeout = 40'000; // milliseconds after the last request; clients send one every 15 seconds

// Friends see in which turn of a match a player is. `turn` comes from the room, since the client sends the backend
// nothing during a match; `lastActivity` is from before the match.
OnlineApplicationActivity ActivityInTurn(int32_t turn, int64_t lastActivity)
{
    using enum OnlineApplicationActivity;
    // The activities in tournaments have the highest numbers.
    const bool isTournament = lastActivity >= static_cast<int64_t>(PlayingTournamentTurn1);
    // The activities of one kind must have consecutive numbers. Turn 3 gives the first one plus 2,
    // turn 0 counts as turn 1, and turn 14 gives the first one plus 9.
    const int32_t first = static_cast<int32_t>(isTournament ? PlayingTournamentTurn1 : PlayingTurn1);
    constexpr int32_t LastTurn = 10; // later turns are shown as this one
    return static_cast<OnlineApplicationActivity>(first + std::clamp(turn, 1, LastTurn) - 1);
}

std::vector<std::shared_ptr<TarnwickUser>> ReadPlayers(BackendCall& call, const std::vector<int64_t>& ids)
{
    std::vector<std::shared_ptr<TarnwickUser>> users;
    // Ids without a readable player are left out, so the result can be shorter than `ids`.
    for (const int64_t id : ids)
        if (const auto user = call.players.ReadPublic(id)) users.push_back(user);
    return users;
}

} // namespace

OnlineStatus GetOnlineStatus(Backend& backend, BackendCall& call, int64_t userId)
{
    const Players::Presence presence = call.players.GetPresence(userId);
    const auto turn = backend.GetRealtimeServers().rooms.FindTurnOf(userId);
    OnlineStatus status{.userId = userId};
    // A player in a match is online however long ago the last request was, since clients send none
    // then. Otherwise, 40,000 milliseconds ago still counts as online and 40,001 doesn't. A `seen`
    // of 0 means that no time is known.
    status.online = turn || (presence.seen != 0 && call.now - presence.seen <= OnlineTimeout);
    status.applicationActivityId =
        static_cast<int32_t>(turn ? static_cast<int64_t>(ActivityInTurn(*turn, presence.activity)) : presence.activity);
    if (!status.online && presence.seen != 0) status.timeSinceLastSeen = call.now - presence.seen;
    return status;
}

void AddFriendEndpoints(Backend& backend)
{
    // The handlers below keep references to the backend and its friendships and use them after
    // this function has returned, so both must outlive the handlers.
    Friendships& friendships = backend.GetFriendships();

    backend.Answer<FriendRequests::RequestInviteToFriendship>([&](const auto& request, BackendCall& call) {
        // Checked first, so that nobody invites themselves or a player who can't be read.
        if (request.FriendUserId == call.userId || !call.players.ReadPublic(request.FriendUserId))
            throw BackendError(ServerError::USER_NOT_FOUND);
        friendships.Invite(call.userId, request.FriendUserId);
        return Response();
    });
    backend.Answer<FriendRequests::RequestAcceptFriendshipInvite>([&](const auto& request, BackendCall& call) {
        if (!friendships.Accept(call.userId, request.FriendUserId))
            throw BackendError(ServerError::ENTITY_NOT_FOUND, "there is no such invitation any more");
        return Response();
    });
    backend.Answer<FriendRequests::RequestDeclineFriendshipInvite>([&](const auto& request, BackendCall& call) {
        friendships.Decline(call.userId, request.FriendUserId);
        return Response();
    });
    backend.Answer<FriendRequests::RequestTerminateFriendship>([&](const auto& request, BackendCall& call) {
        friendships.End(call.userId, request.FriendUserId); // or withdraws an invitation
        return Response();
    });
    backend.Answer<RequestTarnwickListFriends>([&](const RequestTarnwickListFriends& request, BackendCall& call) {
        CacheableTWFriendshipList list;
        list.users = ReadPlayers(call, friendships.ListFriends(call.userId));
        list.pendingFriendshipRequestsReceived = ReadPlayers(call, friendships.ListReceived(call.userId));
        list.pendingFriendshipRequestsSent = ReadPlayers(call, friendships.ListSent(call.userId));
        return AnswerCacheable(request, std::move(list));
    });
    // Only friends may know when a player was last seen.
    backend.Answer<FriendRequests::RequestCheckOnlineStatusForUsers>([&](const auto& request, BackendCall& call) {
        // Ids of others are dropped without an error. The client has to match the answers by
        // `userId`, not by position.
        OnlineStatusResponse response;
        for (const int64_t id : request.FriendsToCheck)
            if (friendships.AreFriends(call.userId, id))
                response.onlineStatuses.push_back(GetOnlineStatus(backend, call, id));
        return response;
    });
    backend.Answer<RequestFindFriend>([](const RequestFindFriend& request, BackendCall& call) {
        // A missing user or name skips the search and uses the id 0.
        const std::string name = request.user ? request.user->username.value_or("") : "";
        const auto user = call.players.ReadPublic(name.empty() ? 0 : call.players.FindByName(name));
        if (!user) throw BackendError(ServerError::USER_NOT_FOUND);
        return user;
    });

    backend.Answer<CreateShareLinkRequest>([&backend](const CreateShareLinkRequest&, BackendCall& call) {
        // The link begins with the public address, so without one there is nothing that others
        // could open.
        if (backend.GetPublicAddress().empty())
            throw BackendError(ServerError::ENTITY_NOT_FOUND, "other machines can't reach this backend");
        KinlinkResponse response;
        response.link = backend.GetPublicAddress() + "/invite/" + backend.GetReferrals().GetCode(call.userId);
        return response;
    });
    backend.Answer<InstallCountRequest>([](const InstallCountRequest&, BackendCall& call) {
        InstallCountResponse response;
        // `ClaimFriendReward` counts the same claims, so the number shown here is also the number
        // of friends that can bring a reward.
        response.installCount = call.players.GetBooks().CountClaims(call.userId, InvitedFriendsRule);
        return response;
    });
}
