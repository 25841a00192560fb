/*
 * Keeps the cached friend list in step with the player's actions and the backend's replies. An
 * action on a person edits the cached list at once, is remembered as unconfirmed and goes out as a
 * request; until its answer arrives, the edit is repeated on each list that the backend delivers.
 * Invitations to bots never reach the backend: they are stored on the device and merged in
 * whenever the cached list is read. Code that hands a list to a receiver therefore reads it
 * through the cache again instead of passing on the reply.
 */
#include "services/friends/FriendsMethods.h"

#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/bots/AIBehaviour.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

constexpr const char* BotInvitationsKey = "botFriendInvitations"; // bots whom the player has invited, on this device

struct Events {
    Event<> onFriendsListUpdate;
    Event<> onAcceptFriendInvite;
    Event<> onDeclineFriendInvite;
};
const WorldValue<Events> s_events;

using Users = CacheableTWFriendshipList::Users;

// Caches a list that the player has changed. Removes the list's cache key, so that the backend sends its own list the
// next time, even if it refuses the change.
void CacheChanged(const FriendsMethods::FriendList& list)
{
    list->cacheKey.reset();
    Methods::Cache()->DoCache(list);
}

// A change by the player that the backend hasn't answered yet. The lists that come meanwhile may lack the change, so
// each of them is changed, too.
using Change = std::function<void(CacheableTWFriendshipList& list)>;
// Held by shared pointer because functions can't be compared with each other: the pointer
// identifies the change that has to go when its answer arrives.
const WorldValue<std::vector<std::shared_ptr<const Change>>> s_unconfirmedChanges;

// Changes the cached list at once, and sends the request for that change. Returns the changed list.
template <class TRequest>
FriendsMethods::FriendList ApplyAndSend(Change change, int64_t userId, FriendsMethods::Receiver receiver)
{
    FriendsMethods::FriendList list = FriendsMethods::GetCachedFriendList();
    // Without a cached list the change starts from an empty one, so the player sees it even before
    // the first list has come.
    if (!list) list = std::make_shared<CacheableTWFriendshipList>();
    change(*list);
    CacheChanged(list);
    const auto unconfirmed = std::make_shared<const Change>(std::move(change));
    // Registered before the request is queued, so that the answer finds the entry to remove
    // however early it comes.
    s_unconfirmedChanges->push_back(unconfirmed);
    const auto answered = [unconfirmed, receiver = std::move(receiver)](const auto& reply, const auto& error) {
        // Runs on success and on error alike. After a refusal the change is thus no longer
        // repeated, and the next list from the backend undoes it.
        std::erase(*s_unconfirmedChanges, unconfirmed);
        if (receiver) receiver(reply, error);
    };
    Methods::QueueExecutor()->QueueRequest(TRequest(userId), answered);
    return list;
}

void ApplyUnconfirmedChanges(const FriendsMethods::FriendList& list)
{
    // Leaving early keeps the list's cache key, with which the backend can later answer that
    // nothing has changed. Otherwise the changes run in the order the player made them. They must
    // bear running on a list that already contains them.
    if (s_unconfirmedChanges->empty()) return;
    for (const auto& change : *s_unconfirmedChanges)
        (*change)(*list);
    CacheChanged(list);
}

} // namespace

Event<>& FriendsMethods::OnFriendsListUpdate() { return s_events->onFriendsListUpdate; }
Event<>& FriendsMethods::OnAcceptFriendInvite() { return s_events->onAcceptFriendInvite; }
Event<>& FriendsMethods::OnDeclineFriendInvite() { return s_events->onDeclineFriendInvite; }

// All bots have the same user id.
bool FriendsMethods::IsSame(const TarnwickUser& a, const TarnwickUser& b)
{
    // Two bots with the shared id are the same only if their names match too; for people the id
    // decides and a changed name doesn't matter.
    return a.userId == b.userId && (a.userId != AIBehaviour::UserId || a.username == b.username);
}

bool FriendsMethods::Contains(const Users& users, const TarnwickUser& user)
{
    return std::ranges::any_of(users, [&](const auto& other) { return IsSame(*other, user); });
}

void FriendsMethods::Remove(Users& users, const TarnwickUser& user)
{
    std::erase_if(users, [&](const auto& other) { return IsSame(*other, user); });
}

// Adds the bots whom the player has invited: the backend's list doesn't have them.
FriendsMethods::FriendList FriendsMethods::GetCachedFriendList()
{
    if (!Methods::Cache()) return nullptr;
    auto list = Methods::Cache()->GetCacheEntry<CacheableTWFriendshipList>(CacheableTWFriendshipList::Identifier);
    const auto bots = GetCachedBotInvitations();
    if (bots->user.empty()) return list;
    if (!list) list = std::make_shared<CacheableTWFriendshipList>();
    // Adds to the cached object itself, so the check for duplicates is what stops a bot from
    // appearing once more with every call.
    for (const auto& bot : bots->user)
        if (!Contains(list->pendingFriendshipRequestsSent, *bot)) list->pendingFriendshipRequestsSent.push_back(bot);
    return list;
}

std::shared_ptr<ResponseTarnwickUsers> FriendsMethods::GetCachedBotInvitations()
{
    return Methods::Persistence()->Get(BotInvitationsKey, std::make_shared<ResponseTarnwickUsers>());
}

std::shared_ptr<TarnwickUser> FriendsMethods::GetUserFromFriendList(int64_t userId)
{
    const FriendList list = GetCachedFriendList();
    if (!list) return nullptr;
    // Looks only among confirmed friends: someone with a pending invitation gives null.
    const auto found = std::ranges::find(list->users, userId, [](const auto& user) { return user->userId; });
    return found == list->users.end() ? nullptr : *found;
}

FriendsMethods::FriendList FriendsMethods::RequestListFriends(FriendListReceiver receiver)
{
    const FriendList cached = GetCachedFriendList();
    RequestTarnwickListFriends request;
    // Tells the backend which list is cached, so that it can reply that this one is still valid
    // instead of sending it again.
    request.CopyCacheKeys(cached.get());
    Methods::QueueExecutor()->QueueRequest(
        std::move(request), [receiver = std::move(receiver)](const FriendList& reply, const auto& error) {
            if (reply && reply->IsCacheOk()) return; // the cached list is still right
            // The reply is cached first and then patched with the unconfirmed changes. The
            // receiver gets the list from the cache, since only that read adds the bots. On an
            // error it gets null and the error, and the event isn't raised.
            if (reply) ApplyUnconfirmedChanges(Methods::Cache()->DoCache(reply));
            if (receiver) receiver(reply ? GetCachedFriendList() : nullptr, error);
            if (reply) OnFriendsListUpdate()();
        });
    return cached;
}

std::unique_ptr<FriendsMethods::Observer>
FriendsMethods::ObservableHandlerListFriends(FriendListReceiver receiver, std::optional<float> intervalInSeconds)
{
    return std::make_unique<Observer>(
        *Methods::QueueExecutor(), *Methods::Cache(), *Methods::ClientPushHandler(), FriendListObservablePath(),
        [](const auto&) { return RequestTarnwickListFriends(); },
        [receiver = std::move(receiver)](const auto&, const FriendList& list) {
            // The same steps as for a single request: patch the new list, then read it through the
            // cache for the bots, then raise the event.
            ApplyUnconfirmedChanges(list);
            if (receiver) receiver(GetCachedFriendList(), nullptr);
            OnFriendsListUpdate()();
        },
        [] { return GetCachedFriendList(); }, intervalInSeconds);
}

FriendsMethods::FriendList FriendsMethods::InviteFriendToFriendship(const std::shared_ptr<TarnwickUser>& user,
                                                                    Receiver receiver)
{
    // A bot is only stored on the device. No request goes out, so the receiver isn't called; the
    // returned list has the bot because reading the cache merges it in.
    if (user->userId == AIBehaviour::UserId) {
        const auto bots = GetCachedBotInvitations();
        bots->user.push_back(user);
        Methods::Persistence()->Put(BotInvitationsKey, bots);
        return GetCachedFriendList();
    }
    const auto invite = [user](CacheableTWFriendshipList& list) {
        // The check matters when the change is repeated on a list from the backend that already
        // has the invitation.
        if (!Contains(list.pendingFriendshipRequestsSent, *user)) list.pendingFriendshipRequestsSent.push_back(user);
    };
    return ApplyAndSend<FriendRequests::RequestInviteToFriendship>(invite, user->userId, std::move(receiver));
}

FriendsMethods::FriendList FriendsMethods::AcceptFriendshipInvite(int64_t userId, Receiver receiver)
{
    const auto accept = [userId](CacheableTWFriendshipList& list) {
        Users& received = list.pendingFriendshipRequestsReceived;
        const auto inviter = std::ranges::find(received, userId, [](const auto& user) { return user->userId; });
        // Makes a repeat harmless: if the backend has already moved the inviter to the friends,
        // they are no longer among the received invitations and aren't added twice.
        if (inviter == received.end()) return;
        // Copied before the erase, which invalidates the iterator.
        list.users.push_back(*inviter);
        received.erase(inviter);
    };
    const FriendList list =
        ApplyAndSend<FriendRequests::RequestAcceptFriendshipInvite>(accept, userId, std::move(receiver));
    // Raised right after the cached list has changed, without waiting for the backend's answer.
    OnAcceptFriendInvite()();
    return list;
}

FriendsMethods::FriendList FriendsMethods::DeclineFriendshipInvite(int64_t userId, Receiver receiver)
{
    const auto decline = [userId](CacheableTWFriendshipList& list) {
        std::erase_if(list.pendingFriendshipRequestsReceived, [&](const auto& user) { return user->userId == userId; });
    };
    const FriendList list =
        ApplyAndSend<FriendRequests::RequestDeclineFriendshipInvite>(decline, userId, std::move(receiver));
    OnDeclineFriendInvite()();
    return list;
}

FriendsMethods::FriendList FriendsMethods::RequestTerminateFriendship(const TarnwickUser& formerFriend,
                                                                      Receiver receiver)
{
    const TarnwickUser user = formerFriend; // copied, as `formerFriend` may belong to the list
    // Covers both a friendship and an invitation that the player takes back; a user who is in
    // neither list changes nothing.
    const auto end = [user](CacheableTWFriendshipList& list) {
        Remove(list.users, user);
        Remove(list.pendingFriendshipRequestsSent, user);
    };
    if (user.userId == AIBehaviour::UserId) {
        const auto bots = GetCachedBotInvitations();
        Remove(bots->user, user);
        // Must be stored before the list is read below, or the read would merge the removed bot in
        // again.
        Methods::Persistence()->Put(BotInvitationsKey, bots);
        const FriendList list = GetCachedFriendList();
        if (!list) return nullptr;
        end(*list);
        CacheChanged(list);
        return list;
    }
    return ApplyAndSend<FriendRequests::RequestTerminateFriendship>(
        end, user.userId, [receiver = std::move(receiver)](const auto& reply, const auto& error) {
            // Raised when the answer comes, even if it is an error, and before the receiver runs.
            OnFriendsListUpdate()();
            if (receiver) receiver(reply, error);
        });
}

void FriendsMethods::FindFriend(const std::string& username, RequestReceiver<TarnwickUser> receiver)
{
    RequestFindFriend request;
    request.user = std::make_shared<TarnwickUser>();
    request.user->username = username;
    Methods::QueueExecutor()->QueueRequest(std::move(request), std::move(receiver), LimitedRetries);
}

void FriendsMethods::RequestCheckOnlineStatusForUsers(std::vector<int64_t> userIds,
                                                      RequestReceiver<OnlineStatusResponse> receiver)
{
    FriendRequests::RequestCheckOnlineStatusForUsers request;
    request.FriendsToCheck = std::move(userIds);
    Methods::QueueExecutor()->QueueRequest(std::move(request), std::move(receiver));
}
