#include "services/player/UserMethods.h"

#include "platform/json/JsonValue.h"
#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>
#include <set>
#include <type_traits>

using namespace OstrelConnector;

namespace {

constexpr const char* PrivateStorageKey = "playerState";
constexpr const char* PublicStorageKey = "publicPlayerState";
constexpr const char* PrivateType = "private_client_read_write_type";
constexpr const char* PublicType = "public_client_read_write_type";
constexpr float ReadRetryDelay = 5; // seconds
constexpr int64_t NoOwner = -1;     // of a document that belongs to nobody yet

struct Synchronisation;

struct State {
    std::shared_ptr<TWUserState> playerState;
    std::shared_ptr<TWPublicReadWriteUserState> publicPlayerState;
    Event<const TWUserState&> onPlayerStateChanged;
    Event<const TWPublicReadWriteUserState&> onPublicPlayerStateChanged;
    Event<> onPlayerStateForceUpgrade;
    std::shared_ptr<Synchronisation> login; // the latest one
    std::set<std::string> unread;           // types of documents: the backend's copy hasn't been read since that login
};
const WorldValue<State> s_state;

template <class T>
std::shared_ptr<T> Load(const char* key)
{
    const auto persistence = Methods::Persistence();
    return persistence ? persistence->Get<T>(key) : nullptr;
}

template <class T>
void Store(const char* key, const std::shared_ptr<T>& document)
{
    // A full disk may have room again a moment later.
    for (int attempt = 1; attempt <= 2; ++attempt) {
        try {
            return Methods::Persistence()->PutWithException(key, document);
        } catch (const std::exception& exception) {
            Debug::LogError("UpdatePlayerState Fail, Try " + std::to_string(attempt) + ": " + exception.what());
        }
    }
}

// Whether a document with this owner can be saved now. If not, logs why: `foreignWarning` if it is another player's.
bool MaySave(int64_t owner, const char* foreignWarning)
{
    // A document without an owner hasn't been compared with the backend's copy yet, and would overwrite it.
    if (!UserMethods::LoggedIn() || owner == NoOwner) {
        Debug::LogWarning("Trying to update state before its synced with loged in player");
        return false;
    }
    const auto player = UserMethods::Player();
    if (!player || player->userId != owner) {
        Debug::LogWarning(foreignWarning);
        return false;
    }
    return true;
}

// Queues a document, with its owner's id: when it is sent, another player may be logged in. Fails while the backend's
// copy hasn't been read, because that copy may hold progress from another device.
template <class T>
void Send(const char* type, const T& document, UserMethods::StateReceiver receiver = nullptr)
{
    if (s_state->unread.contains(type)) {
        if (receiver)
            receiver(nullptr, std::make_shared<ConnectorError>("the backend's copy hasn't been read yet",
                                                               ConnectorErrorReason::ConnectionLost));
        return;
    }
    RequestWriteUserState2 request(type, document);
    request.userId = document.Owner;
    Methods::QueueExecutor()->QueueRequest(std::move(request), std::move(receiver));
}

// What has to be done after a login before `OnLogin` is raised.
struct Synchronisation {
    static constexpr const char* StoredRequests = "stored requests";

    std::shared_ptr<TarnwickUser> user;
    std::set<std::string> ready; // types of documents, and `StoredRequests` once those are answered

    void MarkReady(const char* what)
    {
        if (ready.insert(what).second && IsComplete()) UserMethods::OnLogin()(*user);
    }
    bool IsComplete() const
    {
        constexpr size_t Parts = 3; // two documents and the stored requests
        return ready.size() == Parts;
    }
    // Whether the player has logged out, or has begun another login.
    bool IsOver() const
    {
        const auto player = UserMethods::Player();
        return s_state->login.get() != this || !UserMethods::LoggedIn() || !player || player->userId != user->userId;
    }
};

// For a document that can't be read. If a later version of the game has written it, returns a document with nothing but
// the layout's number, so that the player is asked to upgrade. Else returns null: it is damaged.
template <class T>
std::shared_ptr<T> ReadLayoutIfLater(std::string_view document)
{
    if constexpr (std::is_same_v<T, TWUserState>) {
        const auto json = JsonValue::Parse(document);
        const int64_t layout = json ? (*json)["HighestUserStateVersionPlayedWith"].AsInteger() : 0;
        if (layout > TWUserState::GetPlayerStateVersion())
            return std::make_shared<T>(T{.HighestUserStateVersionPlayedWith = static_cast<int32_t>(layout)});
    }
    return nullptr;
}

// Returns the document in the reply, or null if there is none. Sets `error` if the document can't be read.
template <class T>
std::shared_ptr<T> Parse(const std::shared_ptr<UserStateResponse>& reply, std::shared_ptr<Error>& error)
{
    try {
        return reply ? reply->GetUserState<T>() : nullptr;
    } catch (const JsonError& exception) {
        if (auto later = ReadLayoutIfLater<T>(*reply->userStateData)) return later;
        error = std::make_shared<ConnectorError>(std::string("it can't be read: ") + exception.what(),
                                                 ConnectorErrorReason::DeserializationError);
        return nullptr;
    }
}

// Whether this device's copy replaces the backend's: if it is newer, or if the backend has none.
template <class T>
bool ShouldKeepLocal(const T& localCopy, const T* serverCopy, int64_t userId)
{
    const bool hasServerCopy = serverCopy && serverCopy->Owner != NoOwner;
    const bool keepsLocal = hasServerCopy
                                ? localCopy.Owner == serverCopy->Owner && localCopy.Version > serverCopy->Version
                                : localCopy.Owner == userId;
    Debug::Log(keepsLocal ? "This client's player state was newer than the one on the server, updating the server"
                          : "This client's player state was older or the same version, updating the client");
    return keepsLocal;
}

// Whether a later version of the game has written the document, as far as the settings tell.
template <class T>
bool HasLaterLayout(const T* document)
{
    if constexpr (std::is_same_v<T, TWUserState>)
        return document && document->HighestUserStateVersionPlayedWith > TWUserState::GetPlayerStateVersion();
    else
        return false;
}

// Asks for the backend's copy of a document until it comes, and passes it to `merge`. Meanwhile the player goes on with
// this device's copy, but only if it is their own: a new document, or another player's, would overwrite their progress.
template <class T>
void Read(const std::shared_ptr<Synchronisation>& login, const char* type, const char* name, T& (*localCopy)(),
          void (*merge)(Synchronisation&, std::shared_ptr<T>))
{
    Methods::QueueExecutor()->QueueRequestFirst(
        RequestReadUserState2(type), [=](const auto& reply, std::shared_ptr<Error> error) {
            if (login->IsOver()) return;
            auto serverCopy = Parse<T>(reply, error);
            if (error) Debug::LogWarning("could not get " + std::string(name) + ": " + error->Message);
            const bool isDamaged = reply && error; // treated as lost, so that the player can log in
            // The settings tell which layouts this version knows: once they come, the document may turn out to be
            // readable.
            const bool needsSettings = HasLaterLayout(serverCopy.get()) && !GameConfigMethods::IsConfigReceived();
            if ((!error || isDamaged) && !needsSettings) {
                s_state->unread.erase(type);
                return merge(*login, std::move(serverCopy));
            }
            if (localCopy().Owner == login->user->userId) login->MarkReady(type);
            KestrinHost::Instance()->CallLater(ReadRetryDelay, [=] {
                if (!login->IsOver()) Read(login, type, name, localCopy, merge);
            });
        });
}

// Decides whether the backend's copy of the private document or this device's counts from now on.
void MergePrivate(Synchronisation& login, std::shared_ptr<TWUserState> serverCopy)
{
    if (HasLaterLayout(serverCopy.get())) {
        // If nothing here can ask for an upgrade, the player goes on with this device's copy.
        if (!s_state->onPlayerStateForceUpgrade.HasSubscribers()) return login.MarkReady(PrivateType);
        s_state->onPlayerStateForceUpgrade();
        Methods::QueueExecutor()->Stop = true;
        return;
    }
    const bool keepsLocal = ShouldKeepLocal(UserMethods::PlayerState(), serverCopy.get(), login.user->userId);
    if (!keepsLocal) s_state->playerState = serverCopy ? std::move(serverCopy) : std::make_shared<TWUserState>();
    TWUserState& state = UserMethods::PlayerState();
    state.HighestUserStateVersionPlayedWith =
        std::max(state.HighestUserStateVersionPlayedWith, TWUserState::GetPlayerStateVersion());
    if (keepsLocal)
        Send(PrivateType, state);
    else
        Store(PrivateStorageKey, s_state->playerState);

    if (state.Owner == NoOwner) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePlayerState();
    }
    if (std::exchange(*UserMethods::m_hasLinkedDevice, false)) {
        state.HasLinkedDevice = true;
        UserMethods::UpdatePlayerState();
    }
    if (login.ready.contains(PrivateType))
        s_state->onPlayerStateChanged(state); // the game has begun without the backend's copy
    login.MarkReady(PrivateType);
}

void MergePublic(Synchronisation& login, std::shared_ptr<TWPublicReadWriteUserState> serverCopy)
{
    if (ShouldKeepLocal(UserMethods::PublicPlayerState(), serverCopy.get(), login.user->userId)) {
        Send(PublicType, UserMethods::PublicPlayerState());
    } else {
        s_state->publicPlayerState =
            serverCopy ? std::move(serverCopy) : std::make_shared<TWPublicReadWriteUserState>();
        Store(PublicStorageKey, s_state->publicPlayerState);
    }
    TWPublicReadWriteUserState& state = UserMethods::PublicPlayerState();
    if (state.Owner == NoOwner) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePublicPlayerState();
    }
    login.MarkReady(PublicType);
}

} // namespace

// Only begins the synchronisation: `ReadDocuments` does the rest, once the queue holds the stored requests.
void UserMethods::SyncPlayerStateWithServer(const std::shared_ptr<TarnwickUser>& user)
{
    const auto login = s_state->login = std::make_shared<Synchronisation>(user);
    s_state->unread = {PrivateType, PublicType};
    // At the login, the queue puts the stored requests before this job: once the job runs, those requests are answered.
    const auto markStoredRequestsAnswered = [login]() -> std::optional<QueueJob::QueueJobStartMethodReturn> {
        if (!login->IsOver()) login->MarkReady(Synchronisation::StoredRequests);
        return {}; // the job is done already
    };
    Methods::QueueExecutor()->Queue({.StartMethod = markStoredRequestsAnswered}, /*addFirstInQueue=*/true);
}

void UserMethods::ReadDocuments()
{
    const auto login = s_state->login;
    if (!login) return;
    Read(login, PublicType, "public playerstate", &PublicPlayerState, &MergePublic);
    Read(login, PrivateType, "playerstate", &PlayerState, &MergePrivate);
}

bool UserMethods::HasDocuments()
{
    const auto& login = s_state->login;
    return login && login->IsComplete() && !login->IsOver();
}

// Asks for the backend's copy, which then replaces this device's copy unless the latter is newer.
void UserMethods::GetPlayerState(StateReceiver receiver)
{
    Methods::QueueExecutor()->QueueRequest(
        RequestReadUserState2(PrivateType),
        [receiver = std::move(receiver)](const std::shared_ptr<UserStateResponse>& reply,
                                         std::shared_ptr<Error> error) {
            auto serverCopy = Parse<TWUserState>(reply, error);
            if (error) Debug::LogWarning("could not get playerstate: " + error->Message);
            const auto player = Player();
            if (serverCopy && player && !ShouldKeepLocal(PlayerState(), serverCopy.get(), player->userId))
                s_state->playerState = std::move(serverCopy);
            if (receiver) receiver(error ? nullptr : reply, error);
        });
}

void UserMethods::ForgetDocuments()
{
    s_state->playerState = nullptr;
    s_state->publicPlayerState = nullptr;
}

TWUserState& UserMethods::PlayerState()
{
    std::shared_ptr<TWUserState>& state = s_state->playerState;
    if (!state) state = Load<TWUserState>(PrivateStorageKey);
    if (!state) {
        Debug::LogWarning("State was null -> creating new state");
        state = std::make_shared<TWUserState>();
    }
    return *state;
}

TWPublicReadWriteUserState& UserMethods::PublicPlayerState()
{
    std::shared_ptr<TWPublicReadWriteUserState>& state = s_state->publicPlayerState;
    if (!state) state = Load<TWPublicReadWriteUserState>(PublicStorageKey);
    if (!state) state = std::make_shared<TWPublicReadWriteUserState>();
    return *state;
}

void UserMethods::UpdatePlayerState(StateReceiver receiver)
{
    TWUserState& state = PlayerState();
    if (!MaySave(state.Owner, "Warning someone elses state")) return;
    ++state.Version;
    Store(PrivateStorageKey, s_state->playerState);
    state.HighestUserStateVersionPlayedWith =
        std::max(state.HighestUserStateVersionPlayedWith, TWUserState::GetPlayerStateVersion());
    Send(PrivateType, state, [receiver = std::move(receiver)](const auto& reply, const auto& error) {
        if (receiver) receiver(reply, error);
        s_state->onPlayerStateChanged(PlayerState());
    });
}

void UserMethods::UpdatePublicPlayerState(StateReceiver receiver)
{
    TWPublicReadWriteUserState& state = PublicPlayerState();
    if (!MaySave(state.Owner, "Warning someone elses public state")) return;
    ++state.Version;
    Store(PublicStorageKey, s_state->publicPlayerState);
    Send(PublicType, state, [receiver = std::move(receiver)](const auto& reply, const auto& error) {
        if (receiver) receiver(reply, error);
        s_state->onPublicPlayerStateChanged(PublicPlayerState());
    });
}

void UserMethods::SetBoosters(const std::vector<std::string>& boosters, StateReceiver receiver)
{
    PlayerState().SelectedBoosters = boosters;
    UpdatePlayerState(std::move(receiver));
}

Event<const TWUserState&>& UserMethods::OnPlayerStateChanged() { return s_state->onPlayerStateChanged; }
Event<const TWPublicReadWriteUserState&>& UserMethods::OnPublicPlayerStateChanged()
{
    return s_state->onPublicPlayerStateChanged;
}
Event<>& UserMethods::OnPlayerStateForceUpgrade() { return s_state->onPlayerStateForceUpgrade; }
