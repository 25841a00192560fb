/*
 * Loads chats, sends messages and tells the views what has changed. Methods that request a thread
 * or the overview return what is known at once, and newer data arrives later through the receiver
 * and the events. Replies go into the cache first; then `ChatHelper`'s map, which leads from a
 * friend to a thread, is brought up to date. Messages on their way are kept apart in
 * `s_unconfirmedMessages`, and `GetThreadToShow` puts them below the cached thread. `SendMessage`
 * is the one place that adds them and removes them again.
 */
#include "services/friends/ChatMethods.h"

#include "platform/objects/WorldValue.h"
#include "services/Methods.h"
#include "services/friends/ChatHelper.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/texts/Text.h"

#include <algorithm>

using namespace OstrelConnector;

namespace {

struct Events {
    Event<> onChatOverviewListUpdated;
    Event<const ChatMethods::Thread&> onSingleChatThreadUpdated;
    Event<int64_t> onUpdateTimestampChatView; // the player has read the thread with this id
};
const WorldValue<Events> s_events;

// A message that the backend hasn't answered yet. The cached thread doesn't contain it.
struct UnconfirmedMessage {
    // Messages are filed by friend and not by thread, because the one that begins a chat has no
    // thread id yet.
    int64_t friendUserId;
    ChatThreadMessage message;
};
// Held by pointer, so that an answer removes exactly its own message, even if the same text was
// sent twice.
const WorldValue<std::vector<std::shared_ptr<const UnconfirmedMessage>>> s_unconfirmedMessages;

// Passes the latest version of a thread to the receiver, and to all views that show the thread.
void PublishThread(const ChatMethods::Thread& thread, const ChatMethods::ThreadReceiver& receiver)
{
    // The map comes first, so that the receiver and the views can already find the thread by its
    // friend. The thread must not be null.
    ChatHelper::UpdateChatThreadInMap(*thread);
    if (receiver) receiver(thread, nullptr);
    ChatMethods::OnSingleChatThreadUpdated()(thread);
}

void AddToOverview(const CacheableChatThread& thread)
{
    // The summary needs the time of the last message, so a thread without messages can't be
    // listed.
    if (thread.MessagesList.empty()) return;
    auto overview = ChatMethods::GetCachedOverviewChatThreads();
    // Without a cached overview, a new one begins with this thread alone.
    if (!overview) overview = std::make_shared<CacheableChatThreadOverviewList>();
    const ChatThreadStripped summary{thread.ChatThreadId, thread.MembersList, thread.MessagesList.back().Timestamp};
    // Removes the old summary, so that the thread is listed once, now at the end.
    std::erase_if(overview->ChatThreads, [&](const auto& other) { return other.ChatThreadId == summary.ChatThreadId; });
    overview->ChatThreads.push_back(summary);
    ChatHelper::UpdateChatThreadInMap(summary);
    // Needed because the overview may have been made just above, and then the cache doesn't hold
    // it yet.
    Methods::Cache()->DoCache(overview);
}

// Sends the request's message, and shows it below the thread until the backend has accepted or refused it.
template <class TRequest>
void SendMessage(TRequest request, int64_t friendUserId, int64_t sender, ChatMethods::ThreadReceiver receiver)
{
    // The message is marked as seen so that `GetUnreadMessages` doesn't count it. The sender alone
    // wouldn't ensure that, since it can be `System` instead of the player.
    const auto unconfirmed = std::make_shared<const UnconfirmedMessage>(
        friendUserId, ChatThreadMessage{.Message = request.Message,
                                        .SenderUserId = sender,
                                        .Timestamp = CommonHelper::GetCurrentServerTime(),
                                        .SeenByRequestingUser = true});
    // Listed before the request is queued. The callers build their return value with
    // `GetThreadToShow` right after this function, and that has to include the message.
    s_unconfirmedMessages->push_back(unconfirmed);
    const auto answered = [unconfirmed, receiver = std::move(receiver)](const ChatMethods::Thread& reply,
                                                                        const auto& error) {
        // Must come before the thread is published. Otherwise a view that calls `GetThreadToShow`
        // on the event would show the message twice, once from the cache and once from this list.
        // After a failure, the message simply disappears.
        std::erase(*s_unconfirmedMessages, unconfirmed);
        // Null also if the backend sends no thread because the cached one is current, but there is none.
        const ChatMethods::Thread cached = reply ? Methods::Cache()->DoCache(reply) : nullptr;
        if (cached) {
            // The overview is updated before the views are told, so that they find the thread
            // there, even if this message has begun it.
            AddToOverview(*cached);
            PublishThread(cached, receiver);
        } else if (receiver) {
            receiver(nullptr, error);
        }
    };
    Methods::QueueExecutor()->QueueRequest(std::move(request), answered);
}

// Sends the message to the friend. If there is no chat with them yet, the message begins it.
void SendToFriend(int64_t friendUserId, const std::string& message, int64_t sender)
{
    // The map may not know of a chat that exists already, so the other branch asks the backend to
    // look for one. No receiver is passed: views learn of the answer through
    // `OnSingleChatThreadUpdated`.
    if (const auto thread = ChatHelper::GetStrippedChatThreadWithMember(friendUserId))
        ChatMethods::RequestSendMessageToThread(thread->ChatThreadId, message, sender);
    else
        ChatMethods::RequestStartNewChatThread(message, sender == ChatThreadMessage::System, {friendUserId},
                                               /*tryFindExisting=*/true);
}

} // namespace

Event<>& ChatMethods::OnChatOverviewListUpdated() { return s_events->onChatOverviewListUpdated; }
Event<const ChatMethods::Thread&>& ChatMethods::OnSingleChatThreadUpdated()
{
    return s_events->onSingleChatThreadUpdated;
}
Event<int64_t>& ChatMethods::OnUpdateTimestampChatView() { return s_events->onUpdateTimestampChatView; }

ChatMethods::Overview ChatMethods::GetCachedOverviewChatThreads()
{
    return Methods::Cache()->GetCacheEntry<CacheableChatThreadOverviewList>(
        CacheableChatThreadOverviewList::GetCachedIdentifier());
}

ChatMethods::Thread ChatMethods::GetCachedChatThread(int64_t threadId)
{
    return Methods::Cache()->GetCacheEntry<CacheableChatThread>(CacheableChatThread::GetCachedIdentifier(threadId));
}

ChatMethods::Thread ChatMethods::GetThreadToShow(int64_t friendUserId)
{
    const auto summary = ChatHelper::GetStrippedChatThreadWithMember(friendUserId);
    // Null if there is no chat with the friend, or if only its summary is known. The result then
    // has just the unconfirmed messages.
    const Thread cached = summary ? GetCachedChatThread(summary->ChatThreadId) : nullptr;
    // A copy, because the unconfirmed messages are added to it and must not get into the cached
    // thread. The result is never null, but may be empty.
    const auto shown =
        cached ? std::make_shared<CacheableChatThread>(*cached) : std::make_shared<CacheableChatThread>();
    // Keeps the order in which the messages were sent.
    for (const auto& unconfirmed : *s_unconfirmedMessages)
        if (unconfirmed->friendUserId == friendUserId) shown->MessagesList.push_back(unconfirmed->message);
    return shown;
}

ChatMethods::Overview ChatMethods::RequestAllMyChatThreads(OverviewReceiver receiver)
{
    const Overview cached = GetCachedOverviewChatThreads();
    ChatRequests::RequestAllMyChatThreads request;
    // The keys of the cached overview let the backend reply that it is still current, instead of
    // sending it again.
    request.CopyCacheKeys(cached.get());
    Methods::QueueExecutor()->QueueRequest(std::move(request),
                                           [receiver = std::move(receiver)](const Overview& reply, const auto&) {
                                               // The receiver isn't called if the request fails or
                                               // the cached overview is current. Callers have to
                                               // start with the returned overview, which is null if
                                               // none is cached.
                                               if (!reply || reply->IsCacheOk()) return;
                                               const Overview cached = Methods::Cache()->DoCache(reply);
                                               if (receiver) receiver(cached, nullptr);
                                               OnChatOverviewListUpdated()();
                                               // Reads the overview from the cache, so the reply
                                               // must have been stored there before.
                                               ChatHelper::MapChatThreads();
                                           });
    return cached;
}

std::unique_ptr<ChatMethods::OverviewObserver>
ChatMethods::CreateObservableHandlerForChatOverviewList(OverviewReceiver receiver,
                                                        std::optional<float> intervalInSeconds)
{
    // What has changed is a single thread if the path has three parts: "chats", "chatThread" and the thread's id.
    constexpr size_t ThreadPathLength = 3;

    return std::make_unique<OverviewObserver>(
        *Methods::QueueExecutor(), *Methods::Cache(), *Methods::ClientPushHandler(), ChatThreadObservablePath(),
        [](const auto&) { return ChatRequests::RequestAllMyChatThreads(); },
        [receiver = std::move(receiver)](const ObservablePath& path, const Overview& overview) {
            if (receiver) receiver(overview, nullptr);
            // For a single thread, only that thread is requested, and its views are told by
            // `PublishThread` once the reply is there. An id that can't be read becomes
            // `NoThread`, for which `RequestGetChatThread` sends nothing.
            if (path.Path.size() == ThreadPathLength)
                RequestGetChatThread(ReadJson<int64_t>(path.Path.back()).value_or(CacheableChatThread::NoThread));
            else
                OnChatOverviewListUpdated()();
            ChatHelper::MapChatThreads();
        },
        &GetCachedOverviewChatThreads, intervalInSeconds);
}

std::unique_ptr<ChatMethods::ThreadObserver>
ChatMethods::CreateObservableHandlerForChatThread(int64_t threadId, ThreadReceiver receiver, float intervalInSeconds)
{
    // The functions capture the thread's id by value, as the observer uses them after this call
    // has ended. Changes go through `PublishThread`, so they reach the map and the other views as
    // well as this receiver.
    return std::make_unique<ThreadObserver>(
        *Methods::QueueExecutor(), *Methods::Cache(), *Methods::ClientPushHandler(), ChatThreadObservablePath(threadId),
        [threadId](const auto&) {
            ChatRequests::RequestGetChatThread request;
            request.ChatThreadId = threadId;
            return request;
        },
        [receiver = std::move(receiver)](const auto&, const Thread& thread) { PublishThread(thread, receiver); },
        [threadId] { return GetCachedChatThread(threadId); }, intervalInSeconds);
}

ChatMethods::Thread ChatMethods::RequestGetChatThread(int64_t threadId, ThreadReceiver receiver)
{
    // Nothing is queued, and the receiver isn't called.
    if (threadId == CacheableChatThread::NoThread) return nullptr;
    const Thread cached = GetCachedChatThread(threadId);
    ChatRequests::RequestGetChatThread request;
    request.ChatThreadId = threadId;
    request.CopyCacheKeys(cached.get());
    Methods::QueueExecutor()->QueueRequest(std::move(request),
                                           [receiver = std::move(receiver)](const Thread& reply, const auto&) {
                                               // Only a thread that differs from the cached one is
                                               // published. Errors aren't reported, so the receiver
                                               // may never be called.
                                               if (reply && !reply->IsCacheOk())
                                                   PublishThread(Methods::Cache()->DoCache(reply), receiver);
                                           });
    return cached;
}

ChatMethods::Thread ChatMethods::RequestStartNewChatThread(const std::string& message, bool isSystem,
                                                           std::vector<int64_t> recipients, bool tryFindExisting,
                                                           ThreadReceiver receiver)
{
    // The friend is the first recipient, so the list must not be empty, and the player must be
    // known. The id is read here because the list is moved into the request below.
    const int64_t player = UserMethods::Player()->userId, friendUserId = recipients.front();
    if (isSystem) recipients.push_back(player); // the game has written the message, and the player gets it, too
    ChatRequests::RequestStartNewChatThread request;
    request.Message = message;
    request.RecipientList = std::move(recipients);
    request.TryFindExistingChatThread = tryFindExisting;
    request.SendAsSystemMessage = isSystem;
    // The sender given here is for the message that is shown meanwhile; the backend is told by
    // `SendAsSystemMessage`.
    SendMessage(std::move(request), friendUserId, isSystem ? ChatThreadMessage::System : player, std::move(receiver));
    return GetThreadToShow(friendUserId);
}

ChatMethods::Thread ChatMethods::RequestSendMessageToThread(int64_t threadId, const std::string& message,
                                                            int64_t senderId, ThreadReceiver receiver)
{
    // Unconfirmed messages are filed by friend, so the thread's id has to be traced back to one.
    const int64_t friendUserId = ChatHelper::GetMemberOfThread(threadId);
    ChatRequests::RequestSendMessageToThread request;
    request.ChatThreadId = threadId;
    request.Message = message;
    request.SendAsSystemMessage = senderId == ChatThreadMessage::System;
    request.CopyCacheKeys(GetCachedChatThread(threadId).get());
    SendMessage(std::move(request), friendUserId, senderId, std::move(receiver));
    return GetThreadToShow(friendUserId);
}

void ChatMethods::RequestMarkChatAsRead(int64_t threadId)
{
    // The cached messages are marked without waiting for the backend, so `GetUnreadMessages` gives
    // 0 for this thread at once.
    if (const Thread thread = GetCachedChatThread(threadId)) {
        for (ChatThreadMessage& message : thread->MessagesList)
            message.SeenByRequestingUser = true;
        Methods::Cache()->DoCache(thread);
    }
    // Sent even if the thread isn't cached, since the backend needs only its id.
    ChatRequests::RequestMarkThreadAsRead request;
    request.ChatThreadId = threadId;
    Methods::QueueExecutor()->QueueRequest(std::move(request));
    // Comes after the cache was changed, so that views which count again get the new number.
    OnUpdateTimestampChatView()(threadId);
}

void ChatMethods::RequestSendNudge(int64_t friendUserId)
{
    // Goes out in the player's own name, unlike the results of games, which are sent as `System`.
    SendToFriend(friendUserId, Text("ui.notification.ask_friend_to_come_online"), UserMethods::Player()->userId);
}

void ChatMethods::RequestSendFriendGameStats(int64_t opponentId, const FriendGameStats& stats)
{
    SendToFriend(opponentId, stats.ToMessage(), ChatThreadMessage::System);
}

// Begins the chat. Despite the function's name, there is no result to send.
void ChatMethods::RequestSendFriendGameStats(int64_t friendUserId)
{
    // The check keeps the greeting from being sent again into a chat that is already known.
    // `SendToFriend` therefore takes its branch for new chats here.
    if (!ChatHelper::GetStrippedChatThreadWithMember(friendUserId))
        SendToFriend(friendUserId, "chat_started", ChatThreadMessage::System);
}

// After "score_board" comes one of these:
// - the winner's id, the winner's score, the loser's score
// - "draw" and both scores
// - "left" or "resigned", and the id of the player who did that
std::string FriendGameStats::ToMessage() const
{
    using enum PlayerEndGameStatusProto;
    // Puts a comma before each part: "draw", "3" and "3" give "score_board,draw,3,3". The first
    // part is passed as a `std::string` because two literals can't be joined with `+`.
    const auto join = [](const auto&... parts) {
        std::string text = "score_board";
        ((text += "," + parts), ...);
        return text;
    };
    const std::string first = std::to_string(player1Id), second = std::to_string(player2Id);
    const std::string firstScore = std::to_string(player1Score), secondScore = std::to_string(player2Score);
    // Leaving and resigning are checked before the scores, so a game that ended this way is never
    // reported as a win or a draw. If both players left, the first one is named.
    if (player1Status == Left) return join(std::string("left"), first);
    if (player1Status == Resigned) return join(std::string("resigned"), first);
    if (player2Status == Left) return join(std::string("left"), second);
    if (player2Status == Resigned) return join(std::string("resigned"), second);
    if (player1Status == Won) return join(first, firstScore, secondScore);
    // Needs the status as well as equal scores, which is why one score can fill both places.
    if (player1Score == player2Score && player1Status == Draw) return join(std::string("draw"), firstScore, firstScore);
    // The second player is named first, with the scores swapped to match. If player 9 beats player
    // 7 by 5 to 3, the text is "score_board,9,5,3".
    return join(second, secondScore, firstScore);
}
