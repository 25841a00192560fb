#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"

#include <cstdint>
#include <memory>
#include <string>

class ClickableItem;
class ProfileImage;
class ViewController;
enum class PermissionAcceptState : int32_t;
struct TarnwickUser;

// When a player may be asked for the permission to remind.
struct PermissionDialogSettings {
    std::string preferenceKey; // prefix of the preferences that remember the question
    int32_t cooldown = 0;      // seconds until the next time
    int32_t maxTriggers = 0;   // the first time doesn't count
    Ref<SceneObject> viewToShow;
    FIELDS(PermissionDialogSettings, preferenceKey, cooldown, maxTriggers, viewToShow)
};

// Asks whether the game may remind the player, at moments when the use of that is clear. Players who have allowed it
// aren't asked.
class NotificationPermissionDialog : public Component {
public:
    // Each answers whether to ask now, and chooses what the dialog will say.
    bool IsAddFriendDialogValid(const std::shared_ptr<TarnwickUser>& newFriend);
    bool IsChatDialogValid(int messageCount);
    bool IsClaimDialogValid();

    void TriggerPermissionDialog();

protected:
    void OnStart() override;
    void OnDisable() override;

private:
    static bool IsNotificationDialogValid(const PermissionDialogSettings& settings);
    void Accept();
    void Decline();
    void Answer(PermissionAcceptState state);

    Ref<ViewController> m_viewController;
    PermissionDialogSettings addFriendDialog;
    PermissionDialogSettings sendChatMessageDialog;
    PermissionDialogSettings claimRewardDialog;
    Ref<ClickableItem> acceptButton;
    Ref<ClickableItem> declineButton;
    Ref<ProfileImage> m_yourImage;
    Ref<ProfileImage> m_friendImage;

    const PermissionDialogSettings* m_currentSettings = nullptr; // of the next question
    const PermissionDialogSettings* m_askedSettings = nullptr;   // until it is answered
    PUBLISH(NotificationPermissionDialog, Component, m_viewController, addFriendDialog, sendChatMessageDialog,
            claimRewardDialog, acceptButton, declineButton, m_yourImage, m_friendImage)
};
