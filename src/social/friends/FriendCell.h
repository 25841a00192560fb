#pragma once

#include "connector/ChatRequests.h"
#include "services/player/OnlineApplicationActivity.h"
#include "social/friends/FriendsBaseCell.h"

#include <optional>

class ClickableItem;
class SceneObject;
class SlicedSprite;

// A row with a friend, an invitation, or the user that the player has searched for.
class FriendCell : public FriendsBaseCell {
public:
    void SetupCell(const TWFriendCell& row, bool updateProfilePic) override;

    void UpdateStatus(bool online, OnlineApplicationActivity activity);
    void CheckChatThreadNotification(); // shows how many of the friend's messages are unread
    void DisableNudgeButton();
    const std::optional<OstrelConnector::ChatThreadStripped>& GetChatThread() const { return m_strippedChat; }

    std::function<void(const User& user)> OnChatButtonClicked;
    std::function<void(const User& user)> OnNudgeButtonClicked;

protected:
    void OnStart() override;

private:
    bool IsFriend() const { return m_type == FriendsCellType::OnlineFriend || m_type == FriendsCellType::Friend; }
    bool CanBeNudged() const;
    void ShowActionText(const char* key);

    // A button takes the clicks. Its `…Content` is the object that is shown or hidden.
    Ref<ClickableItem> m_declineButton;
    Ref<ClickableItem> m_acceptButton;
    Ref<ClickableItem> m_nudgeButton;
    Ref<ClickableItem> m_playButton;
    Ref<ClickableItem> m_addButton;
    Ref<ClickableItem> m_chatButton;
    Ref<ClickableItem> m_removeFriendButton; // withdraws an invitation
    Ref<SceneObject> m_playButtonContent;
    Ref<SceneObject> m_nudgeButtonContent;
    Ref<SceneObject> m_disabledNudgeButtonContent; // shown until a nudged friend has been online
    Ref<SceneObject> m_inviteButtons;              // accept and decline
    Ref<SceneObject> m_addButtonContent;
    Ref<SceneObject> m_removeFriend; // the content of `m_removeFriendButton`
    Ref<SceneObject> m_statusIndicator;
    Ref<TextMesh> m_actionText;
    Ref<TextMesh> m_onlineIndicator;  // what the friend does
    Ref<TextMesh> m_offlineIndicator; // when they were last seen
    Ref<SceneObject> m_chatIcon;
    Ref<SceneObject> m_notificationBadge;
    Ref<TextMesh> m_notificationText;
    std::string m_nameTagColorCode = "^C6EC2D2FF"; // colours the tag behind the name
    Ref<SlicedSprite> m_background;
    float m_nameHeight = 18; // the name's y, if there is a second line below the name
    std::optional<OstrelConnector::ChatThreadStripped> m_strippedChat; // the chat with the friend, without its messages
    PUBLISH(FriendCell, FriendsBaseCell, m_declineButton, m_acceptButton, m_nudgeButton, m_playButton, m_addButton,
            m_chatButton, m_removeFriendButton, m_playButtonContent, m_nudgeButtonContent, m_disabledNudgeButtonContent,
            m_inviteButtons, m_addButtonContent, m_removeFriend, m_statusIndicator, m_actionText, m_onlineIndicator,
            m_offlineIndicator, m_chatIcon, m_notificationBadge, m_notificationText, m_nameTagColorCode, m_background,
            m_nameHeight)
};
