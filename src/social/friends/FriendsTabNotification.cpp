#include "social/friends/FriendsTabNotification.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"
#include "platform/sound/Audio.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"

#include <algorithm>
#include <utility>

REGISTER_COMPONENT(FriendsTabNotification)

namespace {

constexpr int64_t Invitations = 0; // used like a thread's id, to count invitations in `s_lastCounts`

// The last count of unread messages, by the ids of the player and the thread. It outlives this component: the menus are
// loaded again after each match, and must not announce the same messages again.
const WorldValue<std::map<std::pair<int64_t, int64_t>, int32_t>> s_lastCounts;

} // namespace

void FriendsTabNotification::OnStart()
{
    FriendsMethods::OnFriendsListUpdate().Add(this, &FriendsTabNotification::FriendsListUpdated);
    FriendsMethods::OnAcceptFriendInvite().Add(this, &FriendsTabNotification::FriendsListUpdated);
    FriendsMethods::OnDeclineFriendInvite().Add(this, &FriendsTabNotification::FriendsListUpdated);
    ChatMethods::OnChatOverviewListUpdated().Add(this, &FriendsTabNotification::OnChatOverviewListUpdated);
    ChatMethods::OnSingleChatThreadUpdated().Add(this, &FriendsTabNotification::OnSingleChatThreadUpdated);
    ChatMethods::OnUpdateTimestampChatView().Add(this, &FriendsTabNotification::OnUpdateTimestampChatView);
    FriendsListUpdated();
}

void FriendsTabNotification::FriendsListUpdated()
{
    const auto lists = FriendsMethods::GetCachedFriendList();
    m_amountFriendRequests = lists ? static_cast<int32_t>(lists->pendingFriendshipRequestsReceived.size()) : 0;
    Announce(Invitations, m_amountFriendRequests);
    UpdateNotificationBadge();
    OnChatOverviewListUpdated(); // counts only chats with friends, who may have changed
}

// Counts the unread messages of all chats. A chat with messages that aren't cached yet is requested first, and counted
// in `OnSingleChatThreadUpdated`.
void FriendsTabNotification::OnChatOverviewListUpdated()
{
    const auto overview = ChatMethods::GetCachedOverviewChatThreads();
    const auto lists = FriendsMethods::GetCachedFriendList();
    const auto player = UserMethods::Player();
    if (!overview || !player) return;
    // A copy, since `ChatMethods` changes the list of the cached overview when a thread is received.
    const std::vector<OstrelConnector::ChatThreadStripped> threads = overview->ChatThreads;
    for (const auto& thread : threads) {
        const bool areFriends = std::ranges::all_of(thread.ThreadMemberUserIdsList, [&](int64_t member) {
            return member == player->userId || FriendsHelper::IsUserCompleteFriends(lists.get(), member);
        });
        if (!areFriends) { // the player can't open this chat to read it
            UpdateUnreadMessages(/*count=*/0, thread.ChatThreadId);
            continue;
        }
        const auto cached = ChatMethods::GetCachedChatThread(thread.ChatThreadId);
        if (cached && !cached->MessagesList.empty() && thread.LastUpdated <= cached->MessagesList.back().Timestamp)
            UpdateUnreadMessages(ChatHelper::GetUnreadMessages(cached.get()), thread.ChatThreadId);
        else
            ChatMethods::RequestGetChatThread(thread.ChatThreadId);
    }
}

void FriendsTabNotification::OnSingleChatThreadUpdated(const ChatMethods::Thread& thread)
{
    if (!thread->MessagesList.empty())
        UpdateUnreadMessages(ChatHelper::GetUnreadMessages(thread.get()), thread->ChatThreadId);
}

// Called when the player has read the thread.
void FriendsTabNotification::OnUpdateTimestampChatView(int64_t threadId)
{
    UpdateUnreadMessages(ChatHelper::GetUnreadMessages(ChatMethods::GetCachedChatThread(threadId).get()), threadId);
}

void FriendsTabNotification::UpdateUnreadMessages(int32_t count, int64_t threadId)
{
    if (count > 0 || m_unreadMessages.contains(threadId)) m_unreadMessages[threadId] = count;
    Announce(threadId, count);
    UpdateNotificationBadge();
}

void FriendsTabNotification::Announce(int64_t threadId, int32_t count) const
{
    const auto player = UserMethods::Player();
    const int32_t before = std::exchange((*s_lastCounts)[{player ? player->userId : 0, threadId}], count);
    const bool isReading = NavigationManager::Instance()->CurrentView() == m_chatViewController.Get();
    if (count > before && !isReading) Audio::Post("MESSAGE_NOTIFICATION");
}

void FriendsTabNotification::UpdateNotificationBadge()
{
    int32_t sum = m_amountFriendRequests;
    for (const auto& [thread, count] : m_unreadMessages)
        sum += count;
    if (sum == m_totalAmount) return;
    const bool wasVisible = m_totalAmount > 0;
    m_totalAmount = sum;
    if (sum == 0) return m_badgeObject->SetActive(false);
    m_label->SetText(std::to_string(sum));
    if (!wasVisible) SceneObjectExtensions::CustomActivate(*m_badgeObject, true);
}
