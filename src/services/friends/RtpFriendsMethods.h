#pragma once

#include "connector/Response.h"
#include "realtime/states/RtpRequests.h"

#include <cstdint>
#include <string>

// Withdraws the player's challenges to friends. All else about them happens in `RtpHost`.
class RtpFriendsMethods {
public:
    static void
    RequestWithdrawChallenge(int64_t friendUserId, const std::string& language,
                             OstrelConnector::RequestReceiver<OstrelConnector::Response> receiver = nullptr);
};
