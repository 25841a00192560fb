#pragma once

#include "connector/ChatRequests.h"

#include <cstdint>
#include <optional>

// Finds the chat with a friend, and counts what hasn't been read.
class ChatHelper {
public:
    using ChatThreadStripped = OstrelConnector::ChatThreadStripped;
    using CacheableChatThread = OstrelConnector::CacheableChatThread;

    static std::optional<ChatThreadStripped> GetStrippedChatThreadWithMember(int64_t userId);

    // The other way round; 0 when there is no such thread.
    static int64_t GetMemberOfThread(int64_t threadId);

    // Rebuilds the map from the cached overview.
    static void MapChatThreads();
    static void UpdateChatThreadInMap(const ChatThreadStripped& thread);
    static void UpdateChatThreadInMap(const CacheableChatThread& thread);

    // Counts the messages after the last one that the player has written or seen. The thread may be null.
    static int32_t GetUnreadMessages(const CacheableChatThread* thread);
};
