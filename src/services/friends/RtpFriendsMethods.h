#pragma once

#include "connector/Response.h"
#include "realtime/states/RtpRequests.h"

#include <cstdint>
#include <string>

// What a challenge asks of the backend besides the match itself.
class RtpFriendsMethods {
public:
    static void
    RequestWithdrawChallenge(int64_t friendUserId, const std::string& language,
                             OstrelConnector::RequestReceiver<OstrelConnector::Response> receiver = nullptr);
};
