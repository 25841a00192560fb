#include "services/friends/ChatHelper.h"

#include "platform/objects/WorldValue.h"
#include "services/friends/ChatMethods.h"
#include "services/player/UserMethods.h"

#include <algorithm>
#include <map>
#include <vector>

namespace {

const WorldValue<std::optional<std::map<int64_t, ChatHelper::ChatThreadStripped>>> m_mapedStrippedChatThreads;

int64_t PlayerId()
{
    const auto player = UserMethods::Player();
    return player ? player->userId : 0;
}

// 0 when the player is alone.
int64_t OtherMember(const std::vector<int64_t>& members)
{
    const int64_t player = PlayerId();
    const auto other = std::ranges::find_if(members, [&](int64_t member) { return member != player; });
    return other == members.end() ? 0 : *other;
}

} // namespace

std::optional<ChatHelper::ChatThreadStripped> ChatHelper::GetStrippedChatThreadWithMember(int64_t userId)
{
    if (!*m_mapedStrippedChatThreads) MapChatThreads();
    const auto& threads = **m_mapedStrippedChatThreads;
    const auto found = threads.find(userId);
    return found == threads.end() ? std::nullopt : std::optional(found->second);
}

void ChatHelper::MapChatThreads()
{
    auto& threads = m_mapedStrippedChatThreads.Get().emplace();
    const auto overview = ChatMethods::GetCachedOverviewChatThreads();
    if (!overview) return;
    for (const ChatThreadStripped& thread : overview->ChatThreads)
        if (const int64_t other = OtherMember(thread.ThreadMemberUserIdsList); other > 0) threads[other] = thread;
}

void ChatHelper::UpdateChatThreadInMap(const ChatThreadStripped& thread)
{
    if (!*m_mapedStrippedChatThreads) MapChatThreads();
    (**m_mapedStrippedChatThreads)[OtherMember(thread.ThreadMemberUserIdsList)] = thread;
}

void ChatHelper::UpdateChatThreadInMap(const CacheableChatThread& thread)
{
    if (thread.MessagesList.empty()) return;
    if (!*m_mapedStrippedChatThreads) MapChatThreads();
    const int64_t lastUpdated = thread.MessagesList.back().Timestamp;
    const auto [found, isNew] =
        (**m_mapedStrippedChatThreads)
            .try_emplace(OtherMember(thread.MembersList),
                         ChatThreadStripped{thread.ChatThreadId, thread.MembersList, lastUpdated});
    if (!isNew) found->second.LastUpdated = lastUpdated;
}

int32_t ChatHelper::GetUnreadMessages(const CacheableChatThread* thread)
{
    if (!thread) return 0;
    const int64_t player = PlayerId();
    const auto& messages = thread->MessagesList;
    const auto read = std::find_if(messages.rbegin(), messages.rend(), [&](const auto& message) {
        return message.SenderUserId == player || message.SeenByRequestingUser;
    });
    return static_cast<int32_t>(read - messages.rbegin());
}
