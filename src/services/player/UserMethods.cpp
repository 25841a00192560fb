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

constexpr const char* PrivateKey = "playerState";
constexpr const char* PublicKey = "publicPlayerState";
constexpr const char* PrivateType = "private_client_read_write_type";
constexpr const char* PublicType = "public_client_read_write_type";
constexpr float ReadAgainAfter = 5; // seconds

struct Synchronisation;

struct State {
    std::shared_ptr<TWUserState> playerState;
    std::shared_ptr<TWPublicReadWriteUserState> publicPlayerState;
    Event<const TWUserState&> onPlayerStateChanged;
    Event<const TWPublicReadWriteUserState&> onPublicPlayerStateChanged;
    Event<> onPlayerStateForceUpgrade;
    std::shared_ptr<Synchronisation> login; // the latest
    std::set<std::string> unread;           // types of the backend's documents that it hasn't read yet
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

bool MaySave(int64_t owner, const char* foreignWarning)
{
    // A document without an owner hasn't been compared with the backend's copy yet, and would overwrite it.
    if (!UserMethods::LoggedIn() || owner == -1) {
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

// Sends a document in its owner's name, since another player may log in before it is sent. Refuses while the backend's
// copy hasn't been read: that may hold progress from another device.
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

// One login's exchange of documents.
struct Synchronisation {
    static constexpr const char* StoredRequests = "stored requests";

    std::shared_ptr<TarnwickUser> user;
    std::set<std::string> settled; // types of the documents that are ready, and `StoredRequests`

    void Settle(const char* what)
    {
        if (settled.insert(what).second && IsComplete()) UserMethods::OnLogin()(*user);
    }
    bool IsComplete() const { return settled.size() == 3; }
    bool IsOver() const
    {
        const auto player = UserMethods::Player();
        return s_state->login.get() != this || !UserMethods::LoggedIn() || !player || player->userId != user->userId;
    }
};

// A document of a later version of the game isn't damaged if this one can't read it. Returns one with nothing but its
// layout number, which asks for an upgrade.
template <class T>
std::shared_ptr<T> FindLaterLayout(std::string_view document)
{
    if constexpr (std::is_same_v<T, TWUserState>) {
        const auto json = JsonValue::Parse(document);
        const int64_t layout = json ? (*json)["HighestUserStateVersionPlayedWith"].AsInteger() : 0;
        if (layout > TWUserState::GetPlayerStateVersion())
            return std::make_shared<T>(T{.HighestUserStateVersionPlayedWith = static_cast<int32_t>(layout)});
    }
    return nullptr;
}

// The backend's document; null when it has none, or without a reply. One that can't be read is an error.
template <class T>
std::shared_ptr<T> Parse(const std::shared_ptr<UserStateResponse>& reply, std::shared_ptr<Error>& error)
{
    try {
        return reply ? reply->GetUserState<T>() : nullptr;
    } catch (const JsonError& exception) {
        if (auto later = FindLaterLayout<T>(*reply->userStateData)) return later;
        error = std::make_shared<ConnectorError>(std::string("it can't be read: ") + exception.what(),
                                                 ConnectorErrorReason::DeserializationError);
        return nullptr;
    }
}

// Whether this device's copy is kept: if it is the newer one, or if the backend has lost its own.
template <class T>
bool ShouldKeepOwn(const T& own, const T* backends, int64_t userId)
{
    const bool keepsOwn = backends && backends->Owner != -1
                              ? own.Owner == backends->Owner && own.Version > backends->Version
                              : own.Owner == userId;
    Debug::Log(keepsOwn ? "This client's player state was newer than the one on the server, updating the server"
                        : "This client's player state was older or the same version, updating the client");
    return keepsOwn;
}

// Written by a later version of the game, as far as the settings tell.
template <class T>
bool HasLaterLayout(const T* document)
{
    if constexpr (std::is_same_v<T, TWUserState>)
        return document && document->HighestUserStateVersionPlayedWith > TWUserState::GetPlayerStateVersion();
    else
        return false;
}

// Reads a document until the backend gives it. Meanwhile the player goes on with the local one, if it's theirs: a new
// or another's document would be taken for their progress, and overwrite it.
template <class T>
void Read(const std::shared_ptr<Synchronisation>& login, const char* type, const char* name, T& (*own)(),
          void (*merge)(Synchronisation&, std::shared_ptr<T>))
{
    Methods::QueueExecutor()->QueueRequestFirst(
        RequestReadUserState2(type), [=](const auto& reply, std::shared_ptr<Error> error) {
            if (login->IsOver()) return;
            auto backends = Parse<T>(reply, error);
            if (error) Debug::LogWarning("could not get " + std::string(name) + ": " + error->Message);
            const bool isDamaged = reply && error; // treated as lost, so that the player can log in
            // The settings, which may know its layout, were asked for first, but couldn't be answered.
            const bool isEarly = HasLaterLayout(backends.get()) && !GameConfigMethods::IsConfigReceived();
            if ((!error || isDamaged) && !isEarly) {
                s_state->unread.erase(type);
                return merge(*login, std::move(backends));
            }
            if (own().Owner == login->user->userId) login->Settle(type);
            KestrinHost::Instance()->CallLater(ReadAgainAfter, [=] {
                if (!login->IsOver()) Read(login, type, name, own, merge);
            });
        });
}

void MergePrivate(Synchronisation& login, std::shared_ptr<TWUserState> backends)
{
    if (HasLaterLayout(backends.get())) {
        if (!s_state->onPlayerStateForceUpgrade.HasSubscribers()) return login.Settle(PrivateType);
        s_state->onPlayerStateForceUpgrade();
        Methods::QueueExecutor()->Stop = true;
        return;
    }
    const bool keepsOwn = ShouldKeepOwn(UserMethods::PlayerState(), backends.get(), login.user->userId);
    if (!keepsOwn) s_state->playerState = backends ? std::move(backends) : std::make_shared<TWUserState>();
    TWUserState& state = UserMethods::PlayerState();
    state.HighestUserStateVersionPlayedWith =
        std::max(state.HighestUserStateVersionPlayedWith, TWUserState::GetPlayerStateVersion());
    if (keepsOwn)
        Send(PrivateType, state);
    else
        Store(PrivateKey, s_state->playerState);

    if (state.Owner == -1) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePlayerState();
    }
    if (std::exchange(*UserMethods::m_hasLinkedDevice, false)) {
        state.HasLinkedDevice = true;
        UserMethods::UpdatePlayerState();
    }
    if (login.settled.contains(PrivateType)) s_state->onPlayerStateChanged(state); // the game already uses the old one
    login.Settle(PrivateType);
}

void MergePublic(Synchronisation& login, std::shared_ptr<TWPublicReadWriteUserState> backends)
{
    if (ShouldKeepOwn(UserMethods::PublicPlayerState(), backends.get(), login.user->userId)) {
        Send(PublicType, UserMethods::PublicPlayerState());
    } else {
        s_state->publicPlayerState = backends ? std::move(backends) : std::make_shared<TWPublicReadWriteUserState>();
        Store(PublicKey, s_state->publicPlayerState);
    }
    TWPublicReadWriteUserState& state = UserMethods::PublicPlayerState();
    if (state.Owner == -1) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePublicPlayerState();
    }
    login.Settle(PublicType);
}

} // namespace

void UserMethods::SyncPlayerStateWithServer(const std::shared_ptr<TarnwickUser>& user)
{
    const auto login = s_state->login = std::make_shared<Synchronisation>(user);
    s_state->unread = {PrivateType, PublicType};
    // The queue puts the stored requests before this.
    const auto whenAnswered = [login]() -> std::optional<QueueJob::QueueJobStartMethodReturn> {
        if (!login->IsOver()) login->Settle(Synchronisation::StoredRequests);
        return {};
    };
    Methods::QueueExecutor()->Queue({.StartMethod = whenAnswered}, true);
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

void UserMethods::GetPlayerState(StateReceiver receiver)
{
    Methods::QueueExecutor()->QueueRequest(
        RequestReadUserState2(PrivateType),
        [receiver = std::move(receiver)](const std::shared_ptr<UserStateResponse>& reply,
                                         std::shared_ptr<Error> error) {
            auto backends = Parse<TWUserState>(reply, error);
            if (error) Debug::LogWarning("could not get playerstate: " + error->Message);
            const auto player = Player();
            if (backends && player && !ShouldKeepOwn(PlayerState(), backends.get(), player->userId))
                s_state->playerState = std::move(backends);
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
    if (!state) state = Load<TWUserState>(PrivateKey);
    if (!state) {
        Debug::LogWarning("State was null -> creating new state");
        state = std::make_shared<TWUserState>();
    }
    return *state;
}

TWPublicReadWriteUserState& UserMethods::PublicPlayerState()
{
    std::shared_ptr<TWPublicReadWriteUserState>& state = s_state->publicPlayerState;
    if (!state) state = Load<TWPublicReadWriteUserState>(PublicKey);
    if (!state) state = std::make_shared<TWPublicReadWriteUserState>();
    return *state;
}

void UserMethods::UpdatePlayerState(StateReceiver receiver)
{
    TWUserState& state = PlayerState();
    if (!MaySave(state.Owner, "Warning someone elses state")) return;
    ++state.Version;
    Store(PrivateKey, s_state->playerState);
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
    Store(PublicKey, s_state->publicPlayerState);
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
