#pragma once

#include "platform/objects/Component.h"

#include <set>

class ChatView;
class FriendsView;
class GiftPopup;
class InviteFriendsPopup;
class LevelUpPopup;
class NotificationPermissionDialog;
class RateUsPopup;
class SelectUsernamePopup;
class TutorialFlowMenu;
class ViewController;

// Opens the popups and tutorials of the menus that don't wait for a tap of the player: one at a time, the most
// important first, and only while nothing else is open. Until the next match each is shown only once, unless something
// new makes it due again.
class PopupMenuManager : public Component {
public:
    enum class TriggerPopup {
        None = 0,
        LevelUp = 1,
        TutorialHighlightQuest = 2,
        TutorialClaimReward = 3,
        TutorialShop = 4,
        SelectUsername = 5,
        RateUsPopup = 6,
        InviteFriend = 7,
        NotificationDialog = 8,
        GiftPopup = 9,
        DataWasDamaged = 10,
        UnpaidTournament = 11,
    };

protected:
    void OnStart() override;

private:
    void OnLoggedIn();
    void ShowDuePopups();
    void QueuePermissionDialogIf(bool isValid);
    Sequence ShowOneByOne();
    bool IsScreenFree() const;
    TriggerPopup GetValidPopupToTrigger();
    bool IsRateUsDue();
    void ShowPopup(TriggerPopup trigger);

    Ref<SceneObject> m_splash; // covers the menus at first
    Ref<LevelUpPopup> m_levelUpPopup;
    Ref<RateUsPopup> m_rateUsPopup;
    Ref<TutorialFlowMenu> m_tutorialFlow;
    Ref<InviteFriendsPopup> m_inviteFriendsPopup;
    Ref<GiftPopup> m_giftPopup;
    Ref<SelectUsernamePopup> m_changeUsername;
    Ref<ViewController> m_dailyRewardClaimView;
    Ref<FriendsView> m_friendView;
    Ref<ChatView> m_chatView;
    Ref<NotificationPermissionDialog> m_permissionDialog;

    bool m_isPermissionDialogDue = false; // the player has just seen what notifications are good for
    std::set<TriggerPopup> m_shown;       // not to be shown again until the menus are loaded anew
    RunningSequence m_showing;
    PUBLISH(PopupMenuManager, Component, m_splash, m_levelUpPopup, m_rateUsPopup, m_tutorialFlow, m_inviteFriendsPopup,
            m_giftPopup, m_changeUsername, m_dailyRewardClaimView, m_friendView, m_chatView, m_permissionDialog)
};
