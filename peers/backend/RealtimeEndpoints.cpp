/*
 * Connects the matchmaking requests of clients to the backend's one `MatchServer`, which holds the
 * state that these handlers share. A handler takes the player's id from the call, not from the
 * request, and turns the result into a response. A challenge starts with one player's request and
 * ends when the other accepts or declines it, or when the challenger withdraws it.
 */
#include "peers/backend/RealtimeEndpoints.h"

#include "peers/backend/Backend.h"
#include "peers/backend/FriendEndpoints.h"
#include "peers/realtime/RealtimeServers.h"
#include "realtime/states/RtpRequests.h"

using namespace OstrelConnector;
using namespace OstrelRTP;

namespace {

// A parameter without a value becomes an empty string, and if a key comes twice, the last value
// counts.
MatchPlayer MakePlayer(const BackendCall& call, const std::vector<KeyValue>& matchingParameters)
{
    constexpr size_t LongestValue = 1000; // the other player's device gets some values, and must not be flooded

    MatchPlayer player{call.userId, {}};
    for (const KeyValue& parameter : matchingParameters)
        player.matchingParameters[parameter.key] = parameter.value.value_or("").substr(0, LongestValue);
    return player;
}

ResponseIssuedChallenge ToResponse(const std::optional<ConnectionParameters>& matchServer)
{
    // An empty result means that the challenge is gone, for example because it was withdrawn
    // before the friend accepted it. The client then gets an error instead of a server to connect
    // to.
    if (!matchServer) throw BackendError(ServerError::ENTITY_NOT_FOUND, "there is no such challenge any more");
    ResponseIssuedChallenge response;
    response.connectionParameters = *matchServer;
    return response;
}

} // namespace

void AddRealtimeEndpoints(Backend& backend)
{
    // The handlers below keep a reference to this object, so it has to outlive them.
    MatchServer& matches = backend.GetRealtimeServers().matches;

    backend.Answer<RequestMatchServer>([&matches](const RequestMatchServer& request, BackendCall& call) {
        ResponseMatchServer response;
        response.connectionParameters =
            matches.FindMatch(MakePlayer(call, request.matchingParameters), request.gameType);
        return response;
    });
    backend.Answer<RequestChallengeFriend>([&](const RequestChallengeFriend& request, BackendCall& call) {
        // This comes first, so that a stranger learns nothing about the other player's status.
        if (!backend.GetFriendships().AreFriends(call.userId, request.friendUserId))
            throw BackendError(ServerError::USER_NOT_FOUND, "only friends can be challenged");
        // If the friend has challenged this player, too, the two challenges become one match.
        if (const auto matchServer = matches.Accept(MakePlayer(call, request.matchingParameters), request.friendUserId))
            return ToResponse(matchServer);
        // Checked only after `Accept` has found nothing: a friend who is already waiting with a
        // challenge is matched whatever this status says.
        const OnlineStatus status = GetOnlineStatus(backend, call, request.friendUserId);
        if (!status.online || status.applicationActivityId != static_cast<int32_t>(OnlineApplicationActivity::Online))
            return ToResponse(matches.Refuse(call.userId)); // the client is told that the challenge was declined
        // The challenger comes first in the braces, then the challenged friend.
        return ToResponse(matches.Challenge(MakePlayer(call, request.matchingParameters),
                                            {call.userId, request.friendUserId, request.gameType, request.language}));
    });
    backend.Answer<RequestAcceptChallenge>([&matches](const RequestAcceptChallenge& request, BackendCall& call) {
        return ToResponse(matches.Accept(MakePlayer(call, request.matchingParameters), request.challengerUserId));
    });
    backend.Answer<RequestDeclineChallenge>([&matches](const RequestDeclineChallenge& request, BackendCall& call) {
        return ToResponse(matches.Decline(call.userId, request.challengerUserId));
    });
    backend.Answer<RequestWithdrawChallenge>([&matches](const RequestWithdrawChallenge& request, BackendCall& call) {
        // Unlike the handlers above, this one reports no error if the challenge is already gone.
        matches.Withdraw(call.userId, request.friendUserId);
        return Response();
    });
    backend.Answer<RequestListChallenges>([&matches](const RequestListChallenges&, BackendCall& call) {
        ResponseChallengeList response;
        for (const IssuedChallenge& challenge : matches.ListChallenges(call.userId)) {
            Challenge& listed = response.challenges.emplace_back();
            listed.challengerUserId = challenge.challengerUserId;
            listed.challengedUserId = challenge.challengedUserId;
            listed.gameType = challenge.gameType;
            listed.language = challenge.language;
        }
        return response;
    });
}
