#pragma once

#include "connector/Response.h"
#include "realtime/states/RtpRequests.h"

#include <cstdint>
#include <string>

// Withdraws a challenge that the player has sent to a friend. `RtpHost` sends, accepts and declines challenges.
class RtpFriendsMethods {
public:
    static void
    RequestWithdrawChallenge(int64_t friendUserId, const std::string& language,
                             OstrelConnector::RequestReceiver<OstrelConnector::Response> receiver = nullptr);
};
