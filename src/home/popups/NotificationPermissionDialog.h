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

// How often a player may be asked for the permission to send notifications.
struct PermissionDialogSettings {
    std::string preferenceKey;   // prefix of the preferences that store how often and when the player was asked
    int32_t cooldown = 0;        // seconds until the player may be asked again
    int32_t maxTriggers = 0;     // how often to ask again after the first time
    Ref<SceneObject> viewToShow; // the text and pictures for the occasion
    FIELDS(PermissionDialogSettings, preferenceKey, cooldown, maxTriggers, viewToShow)
};

// Asks for the permission to send notifications, at moments when the player sees what they are good for. Players who
// have allowed notifications aren't asked.
class NotificationPermissionDialog : public Component {
public:
    // Each returns whether to ask now, and also chooses what `TriggerPermissionDialog` will show.
    bool IsAddFriendDialogValid(const std::shared_ptr<TarnwickUser>& newFriend);
    bool IsChatDialogValid(int sentMessages);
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

    const PermissionDialogSettings* m_currentSettings = nullptr; // despite its name, of the next dialog
    const PermissionDialogSettings* m_openDialog = nullptr;      // null once the player has answered
    PUBLISH(NotificationPermissionDialog, Component, m_viewController, addFriendDialog, sendChatMessageDialog,
            claimRewardDialog, acceptButton, declineButton, m_yourImage, m_friendImage)
};
