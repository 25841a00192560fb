#pragma once

#include "connector/ReferralRequests.h"
#include "connector/Response.h"
#include "platform/objects/Event.h"

// The player's personal link, and the friends who have come to the game by it.
class KinlinkMethods {
public:
    // A friend has come for whom the player hasn't got the reward yet.
    static Event<>& OnUserHasReqruitedNewFriend();

    // Counts the friends.
    static void InitOnLogin();
    static void
    RequestGetInstallCount(OstrelConnector::RequestReceiver<OstrelConnector::InstallCountResponse> receiver);
    static void RequestCreateShareLink(OstrelConnector::RequestReceiver<OstrelConnector::KinlinkResponse> receiver);
};
