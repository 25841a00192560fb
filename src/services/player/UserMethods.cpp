#include "services/player/UserMethods.h"

#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr const char* PrivateKey = "playerState";
constexpr const char* PublicKey = "publicPlayerState";
constexpr const char* PrivateType = "private_client_read_write_type";
constexpr const char* PublicType = "public_client_read_write_type";
constexpr float ReadAgainAfter = 5; // seconds

struct State {
    std::shared_ptr<TWUserState> playerState;
    std::shared_ptr<TWPublicReadWriteUserState> publicPlayerState;
    Event<const TWUserState&> onPlayerStateChanged;
    Event<const TWPublicReadWriteUserState&> onPublicPlayerStateChanged;
    Event<> onPlayerStateForceUpgrade;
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
    // Without an owner it has never met the backend's copy, which it would replace.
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

// Never sent in the name of another, who may log in before its turn comes.
template <class T>
void Send(const char* type, const T& document, UserMethods::StateReceiver receiver = nullptr)
{
    RequestWriteUserState2 request(type, document);
    request.userId = document.Owner;
    Methods::QueueExecutor()->QueueRequest(std::move(request), std::move(receiver));
}

// One login's exchange of documents.
struct Synchronisation {
    std::shared_ptr<TarnwickUser> user;
    int answeredReads = 0;

    void Count()
    {
        if (++answeredReads == 2) UserMethods::OnLogin()(*user);
    }
    bool IsOver() const
    {
        const auto player = UserMethods::Player();
        return !UserMethods::LoggedIn() || !player || player->userId != user->userId;
    }
};

template <class T>
bool IsBackendsCopyNewer(const T& own, const T& backends)
{
    return own.Owner == -1 || backends.Version >= own.Version || own.Owner != backends.Owner;
}

// Reads a document until the local one is the player's: in place of one that can't be read, a new or another's document
// would be taken for their progress, and overwrite it.
template <class T>
void Read(const std::shared_ptr<Synchronisation>& login, const char* type, const char* name, T& (*own)(),
          void (*merge)(Synchronisation&, const std::shared_ptr<UserStateResponse>&))
{
    Methods::QueueExecutor()->QueueRequest(
        RequestReadUserState2(type), [=](const auto& reply, const std::shared_ptr<Error>& error) {
            if (!error) return merge(*login, reply);
            Debug::LogWarning("could not get " + std::string(name) + ": " + error->Message);
            if (own().Owner == login->user->userId) return login->Count();
            KestrinHost::Instance()->CallLater(ReadAgainAfter, [=] {
                if (!login->IsOver()) Read(login, type, name, own, merge);
            });
        });
}

void MergePrivate(Synchronisation& login, const std::shared_ptr<UserStateResponse>& reply)
{
    const int32_t layout = TWUserState::GetPlayerStateVersion();
    if (!reply) {
        Store(PrivateKey, s_state->playerState = std::make_shared<TWUserState>());
    } else {
        auto backends = std::make_shared<TWUserState>(reply->GetUserState<TWUserState>());
        if (backends->HighestUserStateVersionPlayedWith > layout) {
            if (!s_state->onPlayerStateForceUpgrade.HasSubscribers()) return login.Count();
            s_state->onPlayerStateForceUpgrade();
            Methods::QueueExecutor()->Stop = true;
            return;
        }
        TWUserState& own = UserMethods::PlayerState();
        backends->HighestUserStateVersionPlayedWith = std::max(backends->HighestUserStateVersionPlayedWith, layout);
        if (IsBackendsCopyNewer(own, *backends)) {
            Debug::Log("This client's player state was older or the same version, updating the client");
            Store(PrivateKey, s_state->playerState = std::move(backends));
        } else {
            own.HighestUserStateVersionPlayedWith = backends->HighestUserStateVersionPlayedWith;
            Debug::Log("This client's player state was newer than the one on the server, updating the server");
            Send(PrivateType, own);
        }
    }
    TWUserState& state = UserMethods::PlayerState();
    if (state.Owner == -1) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePlayerState();
    }
    if (std::exchange(*UserMethods::m_hasLinkedDevice, false)) {
        state.HasLinkedDevice = true;
        UserMethods::UpdatePlayerState();
    }
    login.Count();
}

void MergePublic(Synchronisation& login, const std::shared_ptr<UserStateResponse>& reply)
{
    if (!reply) {
        Store(PublicKey, s_state->publicPlayerState = std::make_shared<TWPublicReadWriteUserState>());
    } else {
        auto backends = std::make_shared<TWPublicReadWriteUserState>(reply->GetUserState<TWPublicReadWriteUserState>());
        if (IsBackendsCopyNewer(UserMethods::PublicPlayerState(), *backends)) {
            Debug::Log("This client's public player state was older or the same version, updating the client");
            Store(PublicKey, s_state->publicPlayerState = std::move(backends));
        } else {
            Debug::Log("This client's player state was newer than the one on the server, updating the server");
            Send(PublicType, UserMethods::PublicPlayerState());
        }
    }
    TWPublicReadWriteUserState& state = UserMethods::PublicPlayerState();
    if (state.Owner == -1) {
        state.Owner = login.user->userId;
        UserMethods::UpdatePublicPlayerState();
    }
    login.Count();
}

} // namespace

void UserMethods::SyncPlayerStateWithServer(const std::shared_ptr<TarnwickUser>& user)
{
    const auto login = std::make_shared<Synchronisation>(user);
    Read(login, PrivateType, "playerstate", &PlayerState, &MergePrivate);
    Read(login, PublicType, "public playerstate", &PublicPlayerState, &MergePublic);
}

void UserMethods::GetPlayerState(StateReceiver receiver)
{
    Methods::QueueExecutor()->QueueRequest(
        RequestReadUserState2(PrivateType),
        [receiver = std::move(receiver)](const std::shared_ptr<UserStateResponse>& reply,
                                         const std::shared_ptr<Error>& error) {
            if (error) Debug::LogWarning("could not get playerstate: " + error->Message);
            if (reply) {
                auto backends = std::make_shared<TWUserState>(reply->GetUserState<TWUserState>());
                const bool isNewer = IsBackendsCopyNewer(PlayerState(), *backends);
                Debug::Log(
                    isNewer ? "This client's player state was older or the same version, updating the client"
                            : "This client's player state was newer than the one on the server, updating the server");
                if (isNewer) s_state->playerState = std::move(backends);
            }
            if (receiver) receiver(reply, error);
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

void UserMethods::SetBoosters(const std::vector<std::string>& boosters)
{
    PlayerState().SelectedBoosters = boosters;
    UpdatePlayerState();
}

Event<const TWUserState&>& UserMethods::OnPlayerStateChanged() { return s_state->onPlayerStateChanged; }
Event<const TWPublicReadWriteUserState&>& UserMethods::OnPublicPlayerStateChanged()
{
    return s_state->onPublicPlayerStateChanged;
}
Event<>& UserMethods::OnPlayerStateForceUpgrade() { return s_state->onPlayerStateForceUpgrade; }
