#pragma once

#include "platform/objects/Component.h"
#include "services/friends/ChatMethods.h"

#include <cstdint>
#include <map>

class SceneObject;
class TextMesh;
class ViewController;

// Shows on the tab of the friends how many invitations and unread messages there are.
class FriendsTabNotification : public Component {
protected:
    void OnStart() override;

private:
    void FriendsListUpdated();
    void OnChatOverviewListUpdated();
    void OnSingleChatThreadUpdated(const ChatMethods::Thread& thread);
    void OnUpdateTimestampChatView(int64_t threadId); // the player has read the thread
    void UpdateUnreadMessages(int32_t count, int64_t threadId);
    // Plays a sound if the count has grown, unless the player is in a chat.
    void Announce(int64_t threadId, int32_t count) const;
    void UpdateNotificationBadge();

    Ref<SceneObject> m_badgeObject;
    Ref<TextMesh> m_label;
    Ref<ViewController> m_chatViewController;
    int32_t m_amountFriendRequests = 0;
    int32_t m_totalAmount = 0;                   // what the badge shows
    std::map<int64_t, int32_t> m_unreadMessages; // how many, by the thread's id
    PUBLISH(FriendsTabNotification, Component, m_badgeObject, m_label, m_chatViewController)
};
