#pragma once

#include "connector/ChatRequests.h"

#include <cstdint>
#include <optional>

// Finds the chat with a friend, and counts unread messages.
class ChatHelper {
public:
    using ChatThreadStripped = OstrelConnector::ChatThreadStripped;
    using CacheableChatThread = OstrelConnector::CacheableChatThread;

    // Returns the thread without its messages.
    static std::optional<ChatThreadStripped> GetStrippedChatThreadWithMember(int64_t userId);

    // Returns the friend's user id; 0 if there is no such thread.
    static int64_t GetMemberOfThread(int64_t threadId);

    // Maps friends to their threads, by the cached overview. The functions above use this map, and make it if need be.
    static void MapChatThreads();
    // Both add the thread to the map, or replace it there.
    static void UpdateChatThreadInMap(const ChatThreadStripped& thread);
    static void UpdateChatThreadInMap(const CacheableChatThread& thread);

    // Counts the messages after the last one that the player has written or seen. The thread may be null.
    static int32_t GetUnreadMessages(const CacheableChatThread* thread);
};
