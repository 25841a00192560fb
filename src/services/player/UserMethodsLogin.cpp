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
constexpr std::string_view LinkedPlayer = "linkedPlayer"; // a preference: who came to this device by a code
constexpr float TryAgainAfter = 5;                        // seconds

struct State {
    int road = 0;                  // counts the calls of `Init`: retries of an earlier one are dropped
    bool hasRestarted = false;     // after a refused login
    bool hasAcceptedTerms = false; // for the account that is to be registered
    Event<TarnwickUser&> onLogin;
    Event<> onLogout;
    Event<TarnwickUser&> onUsernameChanged;
};
const WorldValue<State> s_state;

std::shared_ptr<SessionUser> ThisDevice()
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

// The backend doesn't send the password back, and only a login brings a session.
std::shared_ptr<TarnwickUser> Keep(const std::shared_ptr<SessionUser>& reply)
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

// Has the player's document record the linking. Each login repeats this until a saved document says so.
void RememberLinking(int64_t userId)
{
    if (Preferences::Current().Get(LinkedPlayer, 0) != userId) return;
    const TWUserState& state = UserMethods::PlayerState();
    if (state.Owner == userId && state.HasLinkedDevice)
        Preferences::Current().Delete(LinkedPlayer);
    else
        UserMethods::m_hasLinkedDevice = true;
}

void LoginWithStoredUser();
void LoginWithDevice();

void ExecuteLoginSteps()
{
    // A known player is stored once more, to find out whether the disk takes anything.
    const auto player = UserMethods::Player();
    UserMethods::PersistPlayer(player ? player : std::make_shared<TarnwickUser>());
    if (UserMethods::Player()->userId != 0)
        LoginWithStoredUser();
    else
        LoginWithDevice();
}

void TryAgainLater()
{
    KestrinHost::Instance()->CallLater(TryAgainAfter, [road = s_state->road] {
        if (road == s_state->road) ExecuteLoginSteps();
    });
}

void LoginWithStoredUser()
{
    const auto player = UserMethods::Player();
    player->deviceId = Device::Current().GetId();
    RequestLogin request;
    request.user = player;
    request.advertisingId = AdvertisingId();
    request.updateDevice = true;
    Methods::QueueExecutor()->QueueRequest(
        request, [](const std::shared_ptr<SessionUser>& reply, const std::shared_ptr<Error>& error) {
            if (reply) {
                Debug::Log("Login Success");
                s_state->hasRestarted = false;
                RememberLinking(reply->userId);
                return UserMethods::SyncPlayerStateWithServer(Keep(reply));
            }
            LogFailure(error);
            if (!Utils::IsRefusalOfPlayer(error)) return TryAgainLater();
            Methods::Persistence()->Remove(PlayerKey);
            if (std::exchange(s_state->hasRestarted, true)) return TryAgainLater();
            ExecuteLoginSteps();
        });
}

void ShowTermsToNewPlayer()
{
    if (s_state->hasAcceptedTerms) return UserMethods::RequestAutoRegisterUser();
    ZelCenterTool::TermsWrapper* terms = ZelCenterTool::ZelCenter::TermsOfService();
    if (!terms) return Debug::LogWarning("Nobody can accept the terms of service here: no new player is registered");
    terms->OpenForNewPlayer([](bool accepted) {
        if (!accepted) return;
        s_state->hasAcceptedTerms = true;
        LoginWithDevice(); // by now the backend may know them: a new account would take the device over
    });
}

void LoginWithDevice()
{
    RequestDeviceLogin request;
    request.user = ThisDevice();
    request.advertisingId = AdvertisingId();
    Methods::QueueExecutor()->QueueRequest(
        request, [](const std::shared_ptr<SessionUser>& reply, const std::shared_ptr<Error>& error) {
            if (reply) {
                Debug::Log("Loged in with device id");
                s_state->hasAcceptedTerms = false; // no new account is needed
                Keep(reply);
                return LoginWithStoredUser();
            }
            // An account that can't be read now may be there all the same: a new one would take its place.
            if (!Utils::IsRefusalOfPlayer(error)) return TryAgainLater();
            ShowTermsToNewPlayer();
        });
}

// A player who is logged in stays logged in: without the record, no progress could be saved.
void Refuse(const std::shared_ptr<Error>& error, const UserMethods::UserReceiver& receiver)
{
    if (receiver) receiver(nullptr, error);
    LogFailure(error);
    if (!UserMethods::LoggedIn()) Methods::Persistence()->Remove(PlayerKey);
}

// These changes are answered after the login, which has brought the player's record without them.
void ListenToStoredChanges()
{
    Methods::QueueExecutor()->ListenToStoredRequests<RequestUpdateUser>(
        [](const auto&, const std::shared_ptr<SessionUser>& reply, const auto&) {
            if (reply) Keep(reply);
        });
    Methods::QueueExecutor()->ListenToStoredRequests<RequestUpdateUsername>(
        [](const auto&, const std::shared_ptr<SessionUser>& reply, const auto&) {
            if (reply) s_state->onUsernameChanged(*Keep(reply));
        });
}

} // namespace

const WorldValue<bool> UserMethods::m_hasLinkedDevice(false);

Event<TarnwickUser&>& UserMethods::OnLogin() { return s_state->onLogin; }
Event<>& UserMethods::OnLogout() { return s_state->onLogout; }
Event<TarnwickUser&>& UserMethods::OnUsernameChanged() { return s_state->onUsernameChanged; }

void UserMethods::Init()
{
    ++s_state->road;
    s_state->hasRestarted = false;
    ListenToStoredChanges();
    UpdatePlayerApplicationActivity(OnlineApplicationActivity::Online, false);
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
    request.user = ThisDevice();
    // Sent once: by the next time the backend may know the device again, which a new account would take over.
    Methods::QueueExecutor()->QueueRequest(
        request,
        [](const std::shared_ptr<SessionUser>& reply, const auto& error) {
            if (!reply) {
                LogFailure(error);
                return TryAgainLater(); // which first checks whether the account exists by now
            }
            Debug::Log("Auto Register user");
            s_state->hasAcceptedTerms = false;
            Keep(reply);
            LoginWithStoredUser();
        },
        PlayerWaits, 0);
}

void UserMethods::LoginWithUsername(const std::string& username, const std::string& password, UserReceiver receiver)
{
    RequestLogin request;
    request.user = ThisDevice();
    request.user->username = username;
    request.user->password = Encryption::Encode(password);
    request.updateDevice = true;
    Methods::QueueExecutor()->QueueRequest(
        request,
        [hash = request.user->password, receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply,
                                                                        const std::shared_ptr<Error>& error) {
            if (!reply) return Refuse(error, receiver);
            Debug::Log("Login Success");
            reply->password = hash;
            const auto user = Keep(reply);
            if (receiver) receiver(user, nullptr);
            SyncPlayerStateWithServer(user);
        },
        PlayerWaits, 0);
}

void UserMethods::LoginWithCode(const std::string& token, UserReceiver receiver)
{
    RequestReadUserWithAccountToken request;
    request.token = token;
    Methods::QueueExecutor()->QueueRequest(
        request,
        [receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply,
                                         const std::shared_ptr<Error>& error) {
            if (!reply) return Refuse(error, receiver);
            Debug::Log("Login Success");
            Preferences::Current().Set(LinkedPlayer, reply->userId);
            Preferences::Current().Save();
            const auto user = Keep(reply);
            if (receiver) receiver(user, nullptr);
        },
        PlayerWaits);
}

void UserMethods::RequestLinkDeviceCode(RequestReceiver<AccountTokenResponse> receiver)
{
    Methods::QueueExecutor()->QueueRequest(RequestGenerateAccountToken(), std::move(receiver), PlayerWaits);
}

void UserMethods::LogOut(bool clearCache)
{
    Methods::QueueExecutor()->UserId = 0;
    Methods::QueueExecutor()->Session.reset();
    ForgetDocuments();
    if (clearCache) Methods::Cache()->Clear(); // all that is stored
    s_state->onLogout();
}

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
            if (reply) Keep(reply);
            if (receiver) receiver(reply ? user : nullptr, error);
        },
        PlayerWaits, 0);
}

void UserMethods::UpdateUsername(const std::shared_ptr<TarnwickUser>& user, UserReceiver receiver)
{
    RequestUpdateUsername request;
    request.user = user;
    Methods::QueueExecutor()->QueueRequest(
        request, [receiver = std::move(receiver)](const std::shared_ptr<SessionUser>& reply, const auto& error) {
            const auto renamed = reply ? Keep(reply) : nullptr;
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
