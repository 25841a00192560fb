/*
 * Holds the player's private and public documents in memory, and saves them on the device and at
 * the backend. A document is loaded at its first use and from then on changed in place. Saving
 * checks the login and the owner, counts up the version, stores the document and queues the
 * request; when the answer comes, the caller's receiver runs first and then the change event. The
 * player, in contrast, is asked from the persistence at each call.
 */
#include "services/UserMethods.h"

#include "platform/log/Debug.h"
#include "platform/objects/WorldValue.h"
#include "services/Methods.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr const char* PlayerKey = "player";
constexpr const char* PrivateKey = "playerState";
constexpr const char* PublicKey = "publicPlayerState";
constexpr const char* PrivateType = "private_client_read_write_type";
constexpr const char* PublicType = "public_client_read_write_type";

// The two documents stay null until they are first asked for. The events live beside them, so
// listeners stay registered when a document is replaced.
struct State {
    std::shared_ptr<TWUserState> playerState;
    std::shared_ptr<TWPublicReadWriteUserState> publicPlayerState;
    Event<const TWUserState&> onPlayerStateChanged;
    Event<const TWPublicReadWriteUserState&> onPublicPlayerStateChanged;
};
const WorldValue<State> s_state;

template <class T>
std::shared_ptr<T> Load(const char* key)
{
    const auto persistence = Methods::Persistence();
    // Null means that there is no persistence yet or nothing to load from it; the callers have to
    // handle both alike.
    return persistence ? persistence->Get<T>(key) : nullptr;
}

template <class T>
void Store(const char* key, const std::shared_ptr<T>& document)
{
    // A full disk may have room again a moment later.
    for (int attempt = 1; attempt <= 2; ++attempt) {
        try {
            // Leaves at the first success. After a second failure the error is only logged, and
            // the caller goes on to send the document to the backend.
            return Methods::Persistence()->PutWithException(key, document);
        } catch (const std::exception& exception) {
            Debug::LogError("UpdatePlayerState Fail, Try " + std::to_string(attempt) + ": " + exception.what());
        }
    }
}

// Decides whether a document may be saved: a player must be logged in, and the document must
// belong to that player. An owner of -1 stands for no particular owner and passes without the
// comparison.
bool MaySave(int64_t owner, const char* foreignWarning)
{
    if (!UserMethods::LoggedIn()) {
        Debug::LogWarning("Trying to update state before its synced with loged in player");
        return false;
    }
    const auto player = UserMethods::Player();
    if (owner != -1 && (!player || player->userId != owner)) {
        Debug::LogWarning(foreignWarning);
        return false;
    }
    return true;
}

} // namespace

std::shared_ptr<TarnwickUser> UserMethods::Player() { return Load<TarnwickUser>(PlayerKey); }

void UserMethods::PersistPlayer(const std::shared_ptr<TarnwickUser>& player)
{
    Methods::Persistence()->Put(PlayerKey, player);
}

bool UserMethods::LoggedIn()
{
    const QueueExecutor* queue = Methods::QueueExecutor();
    return queue && !queue->IsLoggedOut();
}

TWUserState& UserMethods::PlayerState()
{
    // A reference to the shared pointer itself, so that the assignments below fill `s_state` and
    // later calls return the same document.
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
    // A refused save ends here: the receiver isn't called and no event is raised, but changes
    // already made to the document stay in memory.
    if (!MaySave(state.Owner, "Warning someone elses state")) return;
    // Counted up before storing, so that the device's copy and the request carry the same version.
    ++state.Version;
    Store(PrivateKey, s_state->playerState);
    // The maximum keeps this number from falling: with 7 in the document and 5 for this build, it
    // stays 7.
    state.HighestUserStateVersionPlayedWith =
        std::max(state.HighestUserStateVersionPlayedWith, TWUserState::GetPlayerStateVersion());
    // The queue can't be null here, since `MaySave` passes only if `LoggedIn` has found one.
    Methods::QueueExecutor()->QueueRequest(RequestWriteUserState2(PrivateType, state),
                                           [receiver = std::move(receiver)](const auto& reply, const auto& error) {
                                               if (receiver) receiver(reply, error);
                                               // Raised after an error, too. The document is asked
                                               // for again, so listeners get it as it is when the
                                               // answer arrives, not as it was sent.
                                               s_state->onPlayerStateChanged(PlayerState());
                                           });
}

void UserMethods::UpdatePublicPlayerState(StateReceiver receiver)
{
    TWPublicReadWriteUserState& state = PublicPlayerState();
    // The same order as in `UpdatePlayerState`, but without a record of the highest version played
    // with.
    if (!MaySave(state.Owner, "Warning someone elses public state")) return;
    ++state.Version;
    Store(PublicKey, s_state->publicPlayerState);
    Methods::QueueExecutor()->QueueRequest(RequestWriteUserState2(PublicType, state),
                                           [receiver = std::move(receiver)](const auto& reply, const auto& error) {
                                               if (receiver) receiver(reply, error);
                                               s_state->onPublicPlayerStateChanged(PublicPlayerState());
                                           });
}

void UserMethods::SetBoosters(const std::vector<std::string>& boosters)
{
    // The choice replaces the earlier boosters even if the save that follows is refused.
    PlayerState().SelectedBoosters = boosters;
    UpdatePlayerState();
}

void UserMethods::UpdatePlayerApplicationActivity(OnlineApplicationActivity activity, bool send)
{
    // Without a queue the activity is dropped, not kept for later.
    if (QueueExecutor* queue = Methods::QueueExecutor())
        queue->UpdateApplicationActivity({.ActivityId = static_cast<int32_t>(activity)}, send);
}

Event<const TWUserState&>& UserMethods::OnPlayerStateChanged() { return s_state->onPlayerStateChanged; }
Event<const TWPublicReadWriteUserState&>& UserMethods::OnPublicPlayerStateChanged()
{
    return s_state->onPublicPlayerStateChanged;
}
