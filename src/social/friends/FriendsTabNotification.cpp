#include "social/friends/FriendsTabNotification.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/sound/Audio.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/UserMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/NavigationManager.h"

#include <algorithm>

REGISTER_COMPONENT(FriendsTabNotification)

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
    UpdateNotificationBadge();
    OnChatOverviewListUpdated(); // only chats with friends count
}

// Threads that have changed since the device read them are read again; `OnSingleChatThreadUpdated` counts them.
void FriendsTabNotification::OnChatOverviewListUpdated()
{
    const auto overview = ChatMethods::GetCachedOverviewChatThreads();
    const auto lists = FriendsMethods::GetCachedFriendList();
    const auto player = UserMethods::Player();
    if (!overview || !player) return;
    const std::vector<OstrelConnector::ChatThreadStripped> threads = overview->ChatThreads;
    for (const auto& thread : threads) {
        const bool areFriends = std::ranges::all_of(thread.ThreadMemberUserIdsList, [&](int64_t member) {
            return member == player->userId || FriendsHelper::IsUserCompleteFriends(lists.get(), member);
        });
        if (!areFriends) { // nobody can open it to read what is there
            UpdateUnreadMessages(0, thread.ChatThreadId);
            continue;
        }
        const auto kept = ChatMethods::GetCachedChatThread(thread.ChatThreadId);
        if (kept && !kept->MessagesList.empty() && thread.LastUpdated <= kept->MessagesList.back().Timestamp)
            UpdateUnreadMessages(ChatHelper::GetUnreadMessages(kept.get()), thread.ChatThreadId);
        else
            ChatMethods::RequestGetChatThread(thread.ChatThreadId);
    }
}

void FriendsTabNotification::OnSingleChatThreadUpdated(const ChatMethods::Thread& thread)
{
    if (!thread->MessagesList.empty())
        UpdateUnreadMessages(ChatHelper::GetUnreadMessages(thread.get()), thread->ChatThreadId);
}

void FriendsTabNotification::OnUpdateTimestampChatView(int64_t threadId)
{
    UpdateUnreadMessages(ChatHelper::GetUnreadMessages(ChatMethods::GetCachedChatThread(threadId).get()), threadId);
}

void FriendsTabNotification::UpdateUnreadMessages(int32_t count, int64_t threadId)
{
    if (count > 0 || m_unreadMessages.contains(threadId)) m_unreadMessages[threadId] = count;
    UpdateNotificationBadge();
}

void FriendsTabNotification::UpdateNotificationBadge()
{
    int32_t sum = m_amountFriendRequests;
    for (const auto& [thread, count] : m_unreadMessages)
        sum += count;
    if (sum == m_totalAmount) return;
    const bool wasVisible = m_totalAmount > 0;
    const bool isReading = NavigationManager::Instance()->CurrentView() == m_chatViewController.Get();
    if (sum > m_totalAmount && !isReading) Audio::Post("MESSAGE_NOTIFICATION");
    m_totalAmount = sum;
    if (sum == 0) return m_badgeObject->SetActive(false);
    m_label->SetText(std::to_string(sum));
    if (!wasVisible) SceneObjectExtensions::CustomActivate(*m_badgeObject, true);
}
