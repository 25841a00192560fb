/*
 * Asks the backend for the player's share link and for the number of friends who joined by it. At
 * login that number is written to the player's state and compared with the rewards already
 * claimed.
 */
#include "services/friends/KinlinkMethods.h"

#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"

using namespace OstrelConnector;

namespace {

const WorldValue<Event<>> s_onUserHasReqruitedNewFriend;

} // namespace

Event<>& KinlinkMethods::OnUserHasReqruitedNewFriend() { return s_onUserHasReqruitedNewFriend.Get(); }

void KinlinkMethods::InitOnLogin()
{
    RequestGetInstallCount([](const auto& reply, const auto&) {
        // The player may have logged out before the answer came.
        if (!reply || !UserMethods::LoggedIn()) return;
        TWUserState& state = UserMethods::PlayerState();
        state.totalFriendsRecruited = static_cast<int32_t>(reply->installCount);
        // With 3 friends recruited and 2 rewards claimed the event is raised, once however many
        // rewards are open.
        if (state.totalFriendRewardsClaimed < state.totalFriendsRecruited) OnUserHasReqruitedNewFriend()();
    });
}

void KinlinkMethods::RequestGetInstallCount(RequestReceiver<InstallCountResponse> receiver)
{
    Methods::QueueExecutor()->QueueRequest(InstallCountRequest(), std::move(receiver));
}

void KinlinkMethods::RequestCreateShareLink(RequestReceiver<KinlinkResponse> receiver)
{
    Methods::QueueExecutor()->QueueRequest(CreateShareLinkRequest(), std::move(receiver), LimitedRetries);
}
