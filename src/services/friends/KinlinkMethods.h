#pragma once

#include "connector/ReferralRequests.h"
#include "connector/Response.h"
#include "platform/objects/Event.h"

// The player's personal link, and the friends who have joined the game by it.
class KinlinkMethods {
public:
    // Raised if a friend has joined the game and the player hasn't got the reward yet.
    static Event<>& OnUserHasReqruitedNewFriend();

    // Asks how many friends have joined.
    static void InitOnLogin();
    static void
    RequestGetInstallCount(OstrelConnector::RequestReceiver<OstrelConnector::InstallCountResponse> receiver);
    static void RequestCreateShareLink(OstrelConnector::RequestReceiver<OstrelConnector::KinlinkResponse> receiver);
};
