#pragma once

#include "connector/Response.h"
#include "connector/UserRequests.h"
#include "platform/objects/Event.h"
#include "platform/objects/WorldValue.h"
#include "services/player/OnlineApplicationActivity.h"
#include "services/player/TWPublicUserState.h"
#include "services/player/TWUserState.h"
#include "services/player/TarnwickUser.h"
#include "services/player/TarnwickUserRequests.h"

#include <memory>
#include <string>
#include <vector>

// The player of this device: how they log in, their record and their documents.
class UserMethods {
public:
    using UserReceiver = OstrelConnector::RequestReceiver<TarnwickUser>;
    using StateReceiver = OstrelConnector::RequestReceiver<OstrelConnector::UserStateResponse>;

    // ---- logging in ----

    // Logs in as the stored player, else as the one that the backend knows by this device, else as a new one, who
    // accepts the terms first. Ends with `OnLogin`.
    static void Init();
    static bool LoggedIn();
    static void RequestAutoRegisterUser();
    static void LoginWithUsername(const std::string& username, const std::string& password, UserReceiver receiver);
    // With the code that another device got from `RequestLinkDeviceCode`. `KestrinHost::ReInit` then logs in.
    static void LoginWithCode(const std::string& token, UserReceiver receiver);
    static void RequestLinkDeviceCode(OstrelConnector::RequestReceiver<OstrelConnector::AccountTokenResponse> receiver);
    static void LogOut(bool clearCache);

    // Once after each login, when the player's documents are there.
    static Event<TarnwickUser&>& OnLogin();
    // Whether `OnLogin` has been raised for the player who is logged in.
    static bool HasDocuments();
    static Event<>& OnLogout();
    // Set when an account that was linked by a code logs in, so that the player's document records it.
    static const WorldValue<bool> m_hasLinkedDevice;

    // ---- the player's record ----

    // Null before the first start has stored one. The user id is 0 while there is no account.
    static std::shared_ptr<TarnwickUser> Player();
    static void PersistPlayer(const std::shared_ptr<TarnwickUser>& player);
    // Stored at once; the receiver gets the record that was sent.
    static void UpdateUser(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver);
    static void UpdateUsername(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver);
    static Event<TarnwickUser&>& OnUsernameChanged();
    // One more of the product, until the backend tells what the player owns.
    static void AddLocallyToInventory(const std::string& product);
    static void UpdatePlayerApplicationActivity(OnlineApplicationActivity activity, bool send);

    // The receiver gets neither a user nor an error if the backend doesn't know the id.
    static void GetUser(int64_t userId, UserReceiver receiver);
    static void GetUsers(std::vector<std::string> userIds,
                         OstrelConnector::RequestReceiver<ResponseTarnwickUsers> receiver);

    // ---- the player's documents ----

    // The documents themselves: change them in place, then save them. A login may replace them: keep no reference.
    static TWUserState& PlayerState();
    static TWPublicReadWriteUserState& PublicPlayerState();
    // Counts up the version, stores the document and sends it to the backend. Refused before the login.
    static void UpdatePlayerState(StateReceiver receiver = nullptr);
    static void UpdatePublicPlayerState(StateReceiver receiver = nullptr);
    // Reads the backend's copy, which another device of the player may have changed.
    static void GetPlayerState(StateReceiver receiver);
    // The newer copy wins, and the backend's one when they are equally new. Raises `OnLogin` at the end.
    static void SyncPlayerStateWithServer(const std::shared_ptr<TarnwickUser>& user);
    // The second half of `SyncPlayerStateWithServer`. Called once the queue has the session and the stored requests of
    // an earlier run of the game: the documents must be read before the answers to those change them.
    static void ReadDocuments();
    // Internal names, for the next match.
    static void SetBoosters(const std::vector<std::string>& boosters, StateReceiver receiver = nullptr);

    static Event<const TWUserState&>& OnPlayerStateChanged();
    static Event<const TWPublicReadWriteUserState&>& OnPublicPlayerStateChanged();
    // The player's document was written by a later version of the game, which this one would damage.
    static Event<>& OnPlayerStateForceUpgrade();

private:
    static void ForgetDocuments();
};
