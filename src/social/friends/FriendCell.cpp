#include "social/friends/FriendCell.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/touch/ClickableItem.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsHelper.h"
#include "ui/texts/Text.h"

REGISTER_COMPONENT(FriendCell)

void FriendCell::OnStart()
{
    // `Click` and `Decline` leave the rest to the friends page, which decides by the type of this row.
    m_playButton->OnClick.Add(this, [this] { Click(); });
    m_acceptButton->OnClick.Add(this, [this] { Click(); });
    m_declineButton->OnClick.Add(this, [this] { Decline(); });
    m_addButton->OnClick.Add(this, [this] { Click(); });
    m_removeFriendButton->OnClick.Add(this, [this] { Click(); });
    m_nudgeButton->OnClick.Add(this, [this] {
        // Only friends who are offline can be nudged. They have the type `Friend`.
        if (m_type == FriendsCellType::Friend && OnNudgeButtonClicked) OnNudgeButtonClicked(User(m_user));
    });
    m_chatButton->OnClick.Add(this, [this] {
        if (!IsFriend()) return;
        if (OnChatButtonClicked) OnChatButtonClicked(User(m_user));
        m_notificationBadge->SetActive(false);
    });
}

void FriendCell::SetupCell(const TWFriendCell& row, bool updateProfilePic)
{
    FriendsBaseCell::SetupCell(row, updateProfilePic);
    m_notificationBadge->SetActive(false);
    m_strippedChat.reset();

    // A friend's play button is left to `UpdateStatus`. Hiding it here first would end a press on it.
    const bool isOffline = m_type == FriendsCellType::Friend;
    const bool canBeNudged = isOffline && CanBeNudged();
    if (!IsFriend()) m_playButtonContent->SetActive(false);
    m_nudgeButtonContent->SetActive(canBeNudged);
    m_disabledNudgeButtonContent->SetActive(isOffline && !canBeNudged);
    m_inviteButtons->SetActive(m_type == FriendsCellType::PendingInvite);
    m_addButtonContent->SetActive(m_type == FriendsCellType::AddFriend);
    m_removeFriend->SetActive(m_type == FriendsCellType::SentInvites); // despite its name, withdraws the invitation
    m_statusIndicator->SetActive(IsFriend());
    m_chatIcon->SetActive(IsFriend());
    ShowActionText(m_type == FriendsCellType::PendingInvite ? "ui.friend_view.pending_Invite.description"
                   : m_type == FriendsCellType::SentInvites ? "ui.friend_view.sent_Invite.description"
                                                            : nullptr);
    if (IsFriend()) {
        UpdateStatus(m_user->online, m_user->applicationActivityId);
        m_strippedChat = ChatHelper::GetStrippedChatThreadWithMember(m_user->userId); // without its messages
        CheckChatThreadNotification();
    }
    m_background->SetSprite(row.m_styling == TWFriendCell::StylingType::Online
                                ? "Lightblue_cell_alone_gradient_background"
                                : "grey_cell_alone_gradient_background");
    // A user who was searched for has no second line below the name.
    Transform& name = m_username->GetTransform();
    const Vector3 position = name.GetLocalPosition();
    name.SetLocalPosition({position.x, m_type == FriendsCellType::AddFriend ? 0 : m_nameHeight, position.z});
    m_username->SetText(m_user->GetUsernameTruncated() + " " + m_nameTagColorCode + m_user->GetTag());
}

void FriendCell::ShowActionText(const char* key)
{
    m_actionText->GetObject().SetActive(key != nullptr);
    if (key) m_actionText->SetText(Text(key));
}

// A friend can be nudged again once they have been online. `FriendsView` stores the time of the last nudge.
bool FriendCell::CanBeNudged() const
{
    const std::string key = "nudge_timestamp_" + std::to_string(m_user->userId);
    const auto nudge = ReadJson<int64_t>(Preferences::Current().Get(key, "0"));
    return FriendsHelper::HasSeenNudge(nudge.value_or(0), m_user->timeSinceLastSeen);
}

void FriendCell::DisableNudgeButton()
{
    if (m_type != FriendsCellType::Friend) return; // the friend has come online meanwhile
    m_nudgeButtonContent->SetActive(false);
    m_disabledNudgeButtonContent->SetActive(true);
}

void FriendCell::UpdateStatus(bool online, OnlineApplicationActivity activity)
{
    m_user->online = online;
    m_onlineIndicator->GetObject().SetActive(online);
    m_offlineIndicator->GetObject().SetActive(!online);
    // With the activity `Online`, the friend neither plays nor looks for an opponent, and can be challenged.
    m_playButtonContent->SetActive(online && activity == OnlineApplicationActivity::Online);
    if (online)
        m_onlineIndicator->SetText(FriendsHelper::GetOnlineGameText(activity));
    else
        m_offlineIndicator->SetText(m_user->timeSinceLastSeen <= 0 // unknown
                                        ? Text("ui.friend_offline")
                                        : FriendsHelper::GetOfflineGameText(m_user->timeSinceLastSeen));
}

void FriendCell::CheckChatThreadNotification()
{
    const auto thread = ChatHelper::GetStrippedChatThreadWithMember(m_user->userId);
    if (!thread) return;
    const int32_t unread = ChatHelper::GetUnreadMessages(ChatMethods::GetCachedChatThread(thread->ChatThreadId).get());
    if (unread > 0) m_notificationText->SetText(std::to_string(unread));
    m_notificationBadge->SetActive(unread > 0);
}
