#include "connector/Encryption.h"
#include "connector/Utils.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/Device.h"
#include "platform/files/Preferences.h"
#include "platform/log/Debug.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/player/UserMethods.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr const char* PlayerKey = "player";
// Preference: the id of the player whom a code linked to this device.
constexpr std::string_view LinkedPlayerKey = "linkedPlayer";
constexpr float LoginRetryDelay = 5; // seconds
constexpr int32_t NoRetries = 0;     // for the parameter `retryLimit` of `QueueRequest`

struct State {
    int initCount = 0;             // how often `Init` was called: retries that an earlier call began are dropped
    bool hasRestarted = false;     // a refused login restarts at once the first time, later after a pause
    bool hasAcceptedTerms = false; // for the account that is to be registered
    Event<TarnwickUser&> onLogin;
    Event<> onLogout;
    Event<TarnwickUser&> onUsernameChanged;
};
const WorldValue<State> s_state;

std::shared_ptr<SessionUser> UserOfThisDevice()
{
    auto user = std::make_shared<SessionUser>();
    user->deviceId = Device::Current().GetId();
    return user;
}

OptionalText AdvertisingId()
{
    std::string id = Device::Current().GetAdvertisingId();
    return id.empty() ? OptionalText() : OptionalText(std::move(id));
}

// Stores the player's record from a reply. The password and the session stay if the reply has none: the backend never
// sends a password, and sends a session only at a login.
std::shared_ptr<TarnwickUser> PersistReply(const std::shared_ptr<SessionUser>& reply)
{
    const auto user = std::dynamic_pointer_cast<TarnwickUser>(reply);
    if (const auto stored = UserMethods::Player(); stored && stored->userId == user->userId) {
        if (!user->password) user->password = stored->password;
        if (!user->session) user->session = stored->session;
    }
    UserMethods::PersistPlayer(user);
    return user;
}

void LogFailure(const std::shared_ptr<Error>& error)
{
    Debug::LogWarning("Login error " + (error ? error->Message : "no user came"));
}

// Makes the next synchronisation write into the player's document that this device was linked by a code. Each login
// repeats this until the saved document says so.
void RememberLinking(int64_t userId)
{
    if (Preferences::Current().Get(LinkedPlayerKey, 0) != userId) return;
    const TWUserState& state = UserMethods::PlayerState();
    if (state.Owner == userId && state.HasLinkedDevice)
        Preferences::Current().Delete(LinkedPlayerKey);
    else
        *UserMethods::m_hasLinkedDevice = true;
}

void LoginWithStoredUser();
void LoginWithDevice();

// Logs in as the stored player, else as the player whom the backend knows by this device.
void ExecuteLoginSteps()
{
    // Stores a known player once more: `KestrinHost::CanSave` then tells whether the disk can be written.
    const auto player = UserMethods::Player();
    UserMethods::PersistPlayer(player ? player : std::make_shared<TarnwickUser>());
    if (UserMethods::Player()->userId != 0)
        LoginWithStoredUser();
    else
        LoginWithDevice();
}

void RetryLoginLater()
{
    KestrinHost::Instance()->CallLater(LoginRetryDelay, [initCount = s_state->initCount] {
        if (initCount == s_state->initCount) ExecuteLoginSteps();
    });
}

void LoginWithStoredUser()
{
    const auto player = UserMethods::Player();
    player->deviceId = Device::Current().GetId();
    RequestLogin request;
    request.user = player;
    request.advertisingId = AdvertisingId();
    request.updateDevice = true; // links this device to the account
    Methods::QueueExecutor()->QueueRequest(
        request, [](const std::shared_ptr<SessionUser>& reply, const std::shared_ptr<Error>& error) {
            if (reply) {
                Debug::Log("Login Success");
                s_state->hasRestarted = false;
                RememberLinking(reply->userId);
                return UserMethods::SyncPlayerStateWithServer(PersistReply(reply));
            }
            LogFailure(error);
            if (!Utils::IsRefusalOfPlayer(error)) return RetryLoginLater();
            Methods::Persistence()->Remove(PlayerKey);
            if (std::exchange(s_state->hasRestarted, true)) return RetryLoginLater();
            ExecuteLoginSteps();
        });
}

void ShowTermsToNewPlayer()
{
    if (s_state->hasAcceptedTerms) return UserMethods::RequestAutoRegisterUser();
    ZelCenterTool::TermsWrapper* terms = ZelCenterTool::ZelCenter::TermsOfService();
    if (!terms)
        return Debug::LogWarning(
            "No new player is registered: this scene has no view in which to accept the terms of service");
    terms->OpenForNewPlayer([](bool accepted) {
        if (!accepted) return;
        s_state->hasAcceptedTerms = true;
        LoginWithDevice(); // by now the backend may know the device: a new account would take it over
    });
}

void LoginWithDevice()
{
    RequestDeviceLogin request;
    request.user = UserOfThisDevice();
    request.advertisingId = AdvertisingId();
    Methods::QueueExecutor()->QueueRequest(
        request, [](const std::shared_ptr<SessionUser>& reply, const std::shared_ptr<Error>& error) {
            if (reply) {
                Debug::Log("Loged in with device id");
                s_state->hasAcceptedTerms = false; // no new account is needed
                PersistReply(reply);
                return LoginWithStoredUser();
            }
            // Without a clear refusal, the device may have an account: a new one would take its place.
            if (!Utils::IsRefusalOfPlayer(error)) return RetryLoginLater();
            ShowTermsToNewPlayer();
        });
}

// Also deletes the stored player, unless a player is logged in: without that record, their progress couldn't be saved.
void HandleFailedLogin(const std::shared_ptr<Error>& error, const UserMethods::UserReceiver& receiver)
{
    if (receiver) receiver(nullptr, error);
    LogFailure(error);
    if (!UserMethods::LoggedIn()) Methods::Persistence()->Remove(PlayerKey);
}

// Changes of the player's record that an earlier run of the game has sent. They are answered after the login, which has
// brought the record without them.
void ListenToStoredChanges()
{
    Methods::QueueExecutor()->ListenToStoredRequests<RequestUpdateUser>(
        [](const auto&, const std::shared_ptr<SessionUser>& reply, const auto&) {
            if (reply) PersistReply(reply);
        });
    Methods::QueueExecutor()->ListenToStoredRequests<RequestUpdateUsername>(
        [](const auto&, const std::shared_ptr<SessionUser>& reply, const auto&) {
            if (reply) s_state->onUsernameChanged(*PersistReply(reply));
        });
}

} // namespace

const WorldValue<bool> UserMethods::m_hasLinkedDevice(false);

Event<TarnwickUser&>& UserMethods::OnLogin() { return s_state->onLogin; }
Event<>& UserMethods::OnLogout() { return s_state->onLogout; }
Event<TarnwickUser&>& UserMethods::OnUsernameChanged() { return s_state->onUsernameChanged; }

void UserMethods::Init()
{
    ++s_state->initCount;
    s_state->hasRestarted = false;
    ListenToStoredChanges();
    UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, /*send=*/false);
    ExecuteLoginSteps();
}

bool UserMethods::LoggedIn()
{
    const QueueExecutor* queue = Methods::QueueExecutor();
    return queue && !queue->IsLoggedOut();
}

void UserMethods::RequestAutoRegisterUser()
{
    RequestAutoRegister request;
    request.user = UserOfThisDevice();
    // Sent only once: if just the answer is lost, the device has its account, and a second one would take the device
    // over.
    Methods::QueueExecutor()->QueueRequest(
        request,
        [](const std::shared_ptr<SessionUser>& reply, const auto& error) {
            if (!reply) {
                LogFailure(error);
                return RetryLoginLater(); // first checks whether the account exists by now
            }
            Debug::Log("Auto Register user");
            s_state->hasAcceptedTerms = false;
            PersistReply(reply);
            LoginWithStoredUser();
        },
        LimitedRetries, NoRetries);
}

void UserMethods::LoginWithUsername(const std::string& username, const std::string& password, UserReceiver receiver)
{
    RequestLogin request;
    request.user = UserOfThisDevice();
    request.user->username = username;
    request.user->password = Encryption::Encode(password);
    request.updateDevice = true; // links this device to the account
    Methods::QueueExecutor()->QueueRequest(
        request,
        [hash = request.user->password, receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply,
                                                                        const std::shared_ptr<Error>& error) {
            if (!reply) return HandleFailedLogin(error, receiver);
            Debug::Log("Login Success");
            reply->password = hash;
            const auto user = PersistReply(reply);
            if (receiver) receiver(user, nullptr);
            SyncPlayerStateWithServer(user);
        },
        LimitedRetries, NoRetries);
}

void UserMethods::LoginWithCode(const std::string& token, UserReceiver receiver)
{
    RequestReadUserWithAccountToken request;
    request.token = token;
    Methods::QueueExecutor()->QueueRequest(
        request,
        [receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply,
                                         const std::shared_ptr<Error>& error) {
            if (!reply) return HandleFailedLogin(error, receiver);
            Debug::Log("Login Success");
            Preferences::Current().Set(LinkedPlayerKey, reply->userId);
            Preferences::Current().Save();
            const auto user = PersistReply(reply);
            if (receiver) receiver(user, nullptr);
        },
        LimitedRetries);
}

void UserMethods::RequestLinkDeviceCode(RequestReceiver<AccountTokenResponse> receiver)
{
    Methods::QueueExecutor()->QueueRequest(RequestGenerateAccountToken(), std::move(receiver), LimitedRetries);
}

void UserMethods::LogOut(bool clearCache)
{
    Methods::QueueExecutor()->UserId = 0;
    Methods::QueueExecutor()->Session.reset();
    ForgetDocuments();
    if (clearCache) Methods::Cache()->Clear(); // deletes all that the game has stored
    s_state->onLogout();
}

// The stored record itself, not a copy.
std::shared_ptr<TarnwickUser> UserMethods::Player()
{
    const auto persistence = Methods::Persistence();
    return persistence ? persistence->Get<TarnwickUser>(PlayerKey) : nullptr;
}

void UserMethods::PersistPlayer(const std::shared_ptr<TarnwickUser>& player)
{
    Methods::Persistence()->Put(PlayerKey, player);
}

void UserMethods::UpdateUser(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver)
{
    PersistPlayer(user);
    RequestUpdateUser request;
    request.user = user;
    Methods::QueueExecutor()->QueueRequest(
        request,
        [user, receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply, const auto& error) {
            if (reply) PersistReply(reply);
            if (receiver) receiver(reply ? user : nullptr, error);
        },
        LimitedRetries, NoRetries);
}

void UserMethods::UpdateUsername(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver)
{
    RequestUpdateUsername request;
    request.user = user;
    Methods::QueueExecutor()->QueueRequest(
        request, [receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply, const auto& error) {
            const auto renamed = reply ? PersistReply(reply) : nullptr;
            if (receiver) receiver(renamed, error);
            if (renamed) s_state->onUsernameChanged(*Player());
        });
}

void UserMethods::AddLocallyToInventory(const std::string& product)
{
    const auto player = Player();
    if (!player) return;
    if (!player->inventory) player->inventory.emplace();
    const auto owned = std::ranges::find(*player->inventory, product, &Item::name);
    if (owned == player->inventory->end())
        player->inventory->push_back({product, 1});
    else
        ++owned->count;
}

void UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity activity, bool send)
{
    if (QueueExecutor* queue = Methods::QueueExecutor())
        queue->UpdateApplicationActivity({.ActivityId = static_cast<int32_t>(activity)}, send);
}

void UserMethods::GetUser(int64_t userId, UserReceiver receiver)
{
    GetUsers({std::to_string(userId)}, [receiver = std::move(receiver)](const auto& users, const auto& error) {
        receiver(users ? users->user.front() : nullptr, error);
    });
}

void UserMethods::GetUsers(std::vector<std::string> userIds, RequestReceiver<ResponseTarnwickUsers> receiver)
{
    RequestTarnwickReadUsers request;
    request.userIds = std::move(userIds);
    Methods::QueueExecutor()->QueueRequest(
        request,
        [receiver = std::move(receiver)](const std::shared_ptr<ResponseTarnwickUsers>& users, const auto& error) {
            receiver(users && !users->user.empty() ? users : nullptr, error);
        });
}
