/*
 * Declares the JSON records with which the game lists, reads, starts, extends and marks chat
 * threads as read. Fetching a thread, starting one and writing to one are all answered with the
 * same whole-thread record, whose cache identifier is made from the thread's id. The overview list
 * has one fixed identifier, and its entries carry no messages. Marking as read is a plain request
 * whose reply brings no thread.
 */
#pragma once

#include "connector/OstrelCache.h"

#include <cstdint>
#include <string>
#include <vector>

namespace OstrelConnector {

struct ChatThreadMessage {
    static constexpr int64_t System = -1; // the sender of messages that the game writes

    std::string Message;
    int64_t SenderUserId = 0;
    int64_t Timestamp = 0; // milliseconds since 1970
    bool SeenByRequestingUser = false;
    // The quoted texts are the keys in the JSON. A member can be renamed freely, but a changed key
    // no longer matches what the backend sends.
    FIELDS(ChatThreadMessage, ("message", Message), ("senderUserId", SenderUserId), ("timestamp", Timestamp),
           ("seenByRequestingUser", SeenByRequestingUser))
};

struct CacheableChatThread : CachedResponse {
    static constexpr int64_t NoThread = -1; // the id of a thread that the backend doesn't know yet

    int64_t ChatThreadId = NoThread;
    std::vector<int64_t> MembersList;
    std::vector<ChatThreadMessage> MessagesList; // the oldest first

    // Static, so that a caller who knows only the id can name the cached thread: 4711 gives
    // "chatThread_4711". Threads that still have the id `NoThread` all share "chatThread_-1".
    static std::string GetCachedIdentifier(int64_t threadId) { return "chatThread_" + std::to_string(threadId); }
    std::string CacheIdentifier() const override { return GetCachedIdentifier(ChatThreadId); }
    VIRTUAL_FIELDS(CacheableChatThread, CachedResponse, ("chatThreadId", ChatThreadId), ("members", MembersList),
                   ("messages", MessagesList))
};

// A thread without its messages.
struct ChatThreadStripped {
    // Starts at 0, not at `NoThread`, so a comparison with `NoThread` doesn't tell whether this id
    // was filled in.
    int64_t ChatThreadId = 0;
    // The same kind of list as `CacheableChatThread::MembersList`, but under another key:
    // "threadMemberUserIds" here, "members" there.
    std::vector<int64_t> ThreadMemberUserIdsList;
    int64_t LastUpdated = 0; // milliseconds since 1970
    FIELDS(ChatThreadStripped, ("chatThreadId", ChatThreadId), ("threadMemberUserIds", ThreadMemberUserIdsList),
           ("lastUpdated", LastUpdated))
};

struct CacheableChatThreadOverviewList : CachedResponse {
    std::vector<ChatThreadStripped> ChatThreads;

    static std::string GetCachedIdentifier() { return "myChatThreadsList"; }
    std::string CacheIdentifier() const override { return GetCachedIdentifier(); }
    VIRTUAL_FIELDS(CacheableChatThreadOverviewList, CachedResponse, ("chatThreadsStripped", ChatThreads))
};

struct ChatRequests {
    // Has no fields of its own, so the body doesn't say whose threads are meant.
    struct RequestAllMyChatThreads : CacheableRequest<CacheableChatThreadOverviewList> {
        static constexpr APIAttribute Api = {.uri = "chatthread/getAllMyChatThreads",
                                             .description =
                                                 "Fetch a cacheable list of all chat threads this user is member of"};
        REQUEST_FIELDS(RequestAllMyChatThreads, CacheableRequest)
    };

    struct RequestGetChatThread : CacheableRequest<CacheableChatThread> {
        static constexpr APIAttribute Api = {.uri = "chatthread/getChatThread",
                                             .description = "Fetch a cacheable copy of a chat thread"};
        int64_t ChatThreadId = 0;
        REQUEST_FIELDS(RequestGetChatThread, CacheableRequest, ("chatThreadId", ChatThreadId))
    };

    // The description is that of the request above by mistake, and stays as it is.
    struct RequestStartNewChatThread : CacheableRequest<CacheableChatThread> {
        static constexpr APIAttribute Api = {.uri = "chatthread/startNewChatThread",
                                             .description = "Fetch a cacheable copy of a chat thread"};
        std::string Message;
        std::vector<int64_t> RecipientList;
        // Sent as "tryFindExistingThread", without the "Chat" of the member's name.
        bool TryFindExistingChatThread = false;
        bool SendAsSystemMessage = false;
        REQUEST_FIELDS(RequestStartNewChatThread, CacheableRequest, ("message", Message),
                       ("recipientUserIds", RecipientList), ("tryFindExistingThread", TryFindExistingChatThread),
                       ("system", SendAsSystemMessage))
    };

    // The reply is the whole thread, not just the new message, so it has the same cache identifier
    // as a reply to `RequestGetChatThread` for that thread.
    struct RequestSendMessageToThread : CacheableRequest<CacheableChatThread> {
        static constexpr APIAttribute Api = {.uri = "chatthread/sendMessageToThread",
                                             .description = "Send message to an existing thread"};
        int64_t ChatThreadId = 0;
        std::string Message;
        bool SendAsSystemMessage = false;
        REQUEST_FIELDS(RequestSendMessageToThread, CacheableRequest, ("chatThreadId", ChatThreadId),
                       ("message", Message), ("system", SendAsSystemMessage))
    };

    // Since the reply holds no messages, a copy of the thread that the client already has keeps
    // its old `SeenByRequestingUser` values until it is fetched again or changed by hand.
    struct RequestMarkThreadAsRead : Request<Response> {
        static constexpr APIAttribute Api = {.uri = "chatthread/markThreadAsRead",
                                             .description = "Marks a chat thread as read"};
        int64_t ChatThreadId = 0;
        REQUEST_FIELDS(RequestMarkThreadAsRead, Request, ("chatThreadId", ChatThreadId))
    };
};

} // namespace OstrelConnector
