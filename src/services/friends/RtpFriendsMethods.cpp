/*
 * Fills in a request to withdraw a challenge to a friend and queues it, with the backend's name
 * for this game as its type.
 */
#include "services/friends/RtpFriendsMethods.h"

#include "realtime/states/MatchRequestQueue.h"
#include "services/Methods.h"

namespace {

constexpr const char* m_TWGameKey = "tarnwick"; // the backend's name for this game

} // namespace

void RtpFriendsMethods::RequestWithdrawChallenge(int64_t friendUserId, const std::string& language,
                                                 OstrelConnector::RequestReceiver<OstrelConnector::Response> receiver)
{
    OstrelRTP::RequestWithdrawChallenge request;
    request.friendUserId = friendUserId;
    request.gameType = m_TWGameKey;
    request.language = language;
    // The request goes through the matches' own queue, which gets the general executor to work
    // with.
    OstrelRTP::MatchRequestQueue::Current().Send(*Methods::QueueExecutor(), std::move(request), std::move(receiver));
}
