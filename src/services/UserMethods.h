#pragma once

#include "connector/Response.h"
#include "connector/UserRequests.h"
#include "platform/objects/Event.h"
#include "services/OnlineApplicationActivity.h"
#include "services/TWPublicUserState.h"
#include "services/TWUserState.h"
#include "services/TarnwickUser.h"

#include <memory>
#include <string>
#include <vector>

// The player of this device and their documents.
class UserMethods {
public:
    using StateReceiver = OstrelConnector::RequestReceiver<OstrelConnector::UserStateResponse>;

    // Null before the first start has stored one.
    static std::shared_ptr<TarnwickUser> Player();
    static void PersistPlayer(const std::shared_ptr<TarnwickUser>& player);
    static bool LoggedIn();

    // The documents themselves: change them in place, then save them. A login may put others in their place, so nobody
    // keeps the reference.
    static TWUserState& PlayerState();
    static TWPublicReadWriteUserState& PublicPlayerState();
    // Counts up the version, stores the document and sends it to the backend. Refused before the login.
    static void UpdatePlayerState(StateReceiver receiver = nullptr);
    static void UpdatePublicPlayerState(StateReceiver receiver = nullptr);

    // Internal names, for the next match.
    static void SetBoosters(const std::vector<std::string>& boosters);
    static void UpdatePlayerApplicationActivity(OnlineApplicationActivity activity, bool send);

    static Event<const TWUserState&>& OnPlayerStateChanged();
    static Event<const TWPublicReadWriteUserState&>& OnPublicPlayerStateChanged();
};
