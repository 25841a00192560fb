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

    // Logs in as the stored player, else as the player whom the backend knows by this device, else as a new player, who
    // has to accept the terms first. Retries until that works, and then raises `OnLogin`.
    static void Init();
    static bool LoggedIn();
    static void RequestAutoRegisterUser(); // creates a new player for this device, and logs in as that player
    static void LoginWithUsername(const std::string& username, const std::string& password, UserReceiver receiver);
    // Stores the player who belongs to the code that another device got from `RequestLinkDeviceCode`. Call
    // `KestrinHost::ReInit` afterwards to log in as that player.
    static void LoginWithCode(const std::string& token, UserReceiver receiver);
    static void RequestLinkDeviceCode(OstrelConnector::RequestReceiver<OstrelConnector::AccountTokenResponse> receiver);
    // With `clearCache`, also deletes all that the game has stored.
    static void LogOut(bool clearCache);

    // Raised once after each login, when the player's documents are there.
    static Event<TarnwickUser&>& OnLogin();
    // Whether `OnLogin` has been raised for the player who is logged in.
    static bool HasDocuments();
    static Event<>& OnLogout();
    // Whether the player's document has yet to record that this device was linked by a code.
    static const WorldValue<bool> m_hasLinkedDevice;

    // ---- the player's record ----

    // Null before the first start has stored one. The user id is 0 while there is no account.
    static std::shared_ptr<TarnwickUser> Player();
    static void PersistPlayer(const std::shared_ptr<TarnwickUser>& player);
    // Stores the record at once, and sends it. The receiver gets the record that was sent.
    static void UpdateUser(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver);
    static void UpdateUsername(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver);
    static Event<TarnwickUser&>& OnUsernameChanged();
    // Adds one piece of the product to the player's inventory, until the backend sends a new inventory.
    static void AddLocallyToInventory(const std::string& product);
    // Shows friends what the player is doing. With `send`, tells the backend at once, else with the next request.
    static void UpdatePlayerApplicationActivity(OnlineApplicationActivity activity, bool send);

    // The receiver gets neither a user nor an error if the backend doesn't know the id.
    static void GetUser(int64_t userId, UserReceiver receiver);
    static void GetUsers(std::vector<std::string> userIds,
                         OstrelConnector::RequestReceiver<ResponseTarnwickUsers> receiver);

    // ---- the player's documents ----

    // The documents themselves: change them in place, then call the update function below. Keep no reference, as a
    // login may replace them.
    static TWUserState& PlayerState();
    static TWPublicReadWriteUserState& PublicPlayerState();
    // Each counts up the document's version, stores it and sends it to the backend. Before the login they only log a
    // warning.
    static void UpdatePlayerState(StateReceiver receiver = nullptr);
    static void UpdatePublicPlayerState(StateReceiver receiver = nullptr);
    // Reads the backend's copy of the private document, which another device of the player may have changed. It
    // replaces this device's copy unless that is newer.
    static void GetPlayerState(StateReceiver receiver);
    // Begins to bring this device's documents and the backend's into line: the newer copy wins, and the backend's if
    // both are equally new. `ReadDocuments` does the rest, and `OnLogin` is raised at the end.
    static void SyncPlayerStateWithServer(const std::shared_ptr<TarnwickUser>& user);
    // Call it after `SyncPlayerStateWithServer`, once the queue holds the stored requests of an earlier run of the
    // game: the documents must be read before the answers to those requests change them.
    static void ReadDocuments();
    // Selects the hand for the next match, by the boosters' internal names.
    static void SetBoosters(const std::vector<std::string>& boosters, StateReceiver receiver = nullptr);

    static Event<const TWUserState&>& OnPlayerStateChanged();
    static Event<const TWPublicReadWriteUserState&>& OnPublicPlayerStateChanged();
    // Raised if the player's document was written by a later version of the game: this version would damage it.
    static Event<>& OnPlayerStateForceUpgrade();

private:
    static void ForgetDocuments();
};
