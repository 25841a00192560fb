/*
 * Keeps a map from each friend to the chat with them, and counts unread messages. The map is made
 * from the cached overview when it is first needed, and `ChatMethods` then updates it as threads
 * change. It holds summaries only; the messages stay in the cache.
 */
#include "services/friends/ChatHelper.h"

#include "platform/objects/WorldValue.h"
#include "services/friends/ChatMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <map>
#include <vector>

namespace {

using ThreadsByMember = std::map<int64_t, ChatHelper::ChatThreadStripped>; // by the friend's user id, without messages
// Without a value until the map is first made. That differs from an empty map, which means that no
// chats were found.
const WorldValue<std::optional<ThreadsByMember>> m_mapedStrippedChatThreads;

int64_t PlayerId()
{
    const auto player = UserMethods::Player();
    return player ? player->userId : 0;
}

// The member who isn't the player; 0 if there is none.
int64_t OtherMember(const std::vector<int64_t>& members)
{
    const int64_t player = PlayerId();
    // If a thread has several other members, the first one listed stands for it.
    const auto other = std::ranges::find_if(members, [&](int64_t member) { return member != player; });
    return other == members.end() ? 0 : *other;
}

ThreadsByMember& Threads()
{
    if (!*m_mapedStrippedChatThreads) ChatHelper::MapChatThreads();
    return **m_mapedStrippedChatThreads;
}

} // namespace

std::optional<ChatHelper::ChatThreadStripped> ChatHelper::GetStrippedChatThreadWithMember(int64_t userId)
{
    const auto& threads = Threads();
    const auto found = threads.find(userId);
    return found == threads.end() ? std::nullopt : std::optional(found->second);
}

int64_t ChatHelper::GetMemberOfThread(int64_t threadId)
{
    for (const auto& [member, thread] : Threads())
        if (thread.ChatThreadId == threadId) return member;
    return 0;
}

void ChatHelper::MapChatThreads()
{
    // The map is set before the overview is checked, because `Threads` dereferences it even if
    // there is no overview. Old entries are dropped.
    auto& threads = m_mapedStrippedChatThreads.Get().emplace();
    const auto overview = ChatMethods::GetCachedOverviewChatThreads();
    if (!overview) return;
    // Threads without another member are left out. If a friend has several threads, the last one
    // in the overview wins.
    for (const ChatThreadStripped& thread : overview->ChatThreads)
        if (const int64_t other = OtherMember(thread.ThreadMemberUserIdsList); other > 0) threads[other] = thread;
}

void ChatHelper::UpdateChatThreadInMap(const ChatThreadStripped& thread)
{
    Threads()[OtherMember(thread.ThreadMemberUserIdsList)] = thread;
}

void ChatHelper::UpdateChatThreadInMap(const CacheableChatThread& thread)
{
    if (thread.MessagesList.empty()) return;
    // Takes the last message as the newest.
    const int64_t lastUpdated = thread.MessagesList.back().Timestamp;
    const auto [found, isNew] = Threads().try_emplace(
        OtherMember(thread.MembersList), ChatThreadStripped{thread.ChatThreadId, thread.MembersList, lastUpdated});
    if (!isNew) found->second.LastUpdated = lastUpdated;
}

int32_t ChatHelper::GetUnreadMessages(const CacheableChatThread* thread)
{
    if (!thread) return 0;
    const int64_t player = PlayerId();
    const auto& messages = thread->MessagesList;
    // Searches from the end, so the distance covered is the number of unread messages. Seen,
    // unseen, unseen gives 2; if none is seen or the player's own, all count.
    const auto lastRead = std::find_if(messages.rbegin(), messages.rend(), [&](const auto& message) {
        return message.SenderUserId == player || message.SeenByRequestingUser;
    });
    return static_cast<int32_t>(lastRead - messages.rbegin());
}
