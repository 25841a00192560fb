/*
 * Runs the queue of popups that open by themselves. Events such as the login, a changed name or a
 * closed chat call `ShowDuePopups`, which starts the sequence `ShowOneByOne` unless it is running.
 * Each round waits for a free screen, asks `GetValidPopupToTrigger` for the first due popup and
 * opens it; the sequence ends when none is due. `m_shown` keeps a popup from opening twice, and an
 * event that makes one due again erases its entry before it starts the sequence.
 */
#include "home/popups/PopupMenuManager.h"

#include "home/TutorialFlowMenu.h"
#include "home/popups/GiftPopup.h"
#include "home/popups/LevelUpPopup.h"
#include "home/popups/NotificationPermissionDialog.h"
#include "home/popups/RateUsPopup.h"
#include "matchscreen/widgets/AdFadeout.h"
#include "menus/MenuScroller.h"
#include "menus/OutOfCurrencyPopup.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/Touch.h"
#include "services/OwnBackend.h"
#include "services/friends/KinlinkMethods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"
#include "social/accounts/SelectUsernamePopup.h"
#include "social/chat/ChatView.h"
#include "social/friends/FriendsView.h"
#include "social/invitations/InviteFriendsPopup.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/TutorialTiler.h"
#include "ui/texts/Text.h"

#include <functional>
#include <utility>

REGISTER_COMPONENT(PopupMenuManager)

namespace {

// Whether the player has a name from the backend, and hasn't chosen one yet.
bool HasGeneratedName(const TarnwickUser& player)
{
    // The name is compared in capitals, so "Auto123" and "auto123" both count as generated. A
    // missing name becomes an empty one, which doesn't match.
    return ToUpperCase(player.username.value_or("")).starts_with("AUTO") && player.userNameForTag.value_or("").empty();
}

} // namespace

void PopupMenuManager::OnStart()
{
    UserMethods::OnLogin().Add(this, [this](TarnwickUser&) { OnLoggedIn(); });
    UserMethods::OnUsernameChanged().Add(this, [this](TarnwickUser&) { ShowDuePopups(); });
    KinlinkMethods::OnUserHasReqruitedNewFriend().Add(this, &PopupMenuManager::ShowDuePopups);
    TournamentMethods::OnRunChanged().Add(this, [this] {
        m_shown.erase(TriggerPopup::UnpaidTournament); // may be due again
        ShowDuePopups();
    });
    m_dailyRewardClaimView->OnHidden.Add(this, [this] {
        ShowDuePopups();
        QueuePermissionDialogIf(m_permissionDialog->IsClaimDialogValid());
    });
    m_friendView->OnFriendAdded.Add(this, [this](const std::shared_ptr<TarnwickUser>& added) {
        QueuePermissionDialogIf(m_permissionDialog->IsAddFriendDialogValid(added));
    });
    m_chatView->OnChatClose.Add(this, [this](int32_t sentMessages) {
        QueuePermissionDialogIf(m_permissionDialog->IsChatDialogValid(sentMessages));
    });
    // Covers a login that finished before the listeners above were added.
    if (UserMethods::LoggedIn()) OnLoggedIn();
}

void PopupMenuManager::OnLoggedIn()
{
    ShowDuePopups();
    // `LevelUp` isn't due while the player's document has the old level, so the rules are checked
    // again once the new one has been read. The reply may come after this component is gone, hence
    // `WhileAlive`.
    LevelUpPopup::ReadLevelIfOutdated(WhileAlive(this, [this] { ShowDuePopups(); }));
}

void PopupMenuManager::ShowDuePopups()
{
    // A running sequence needs no restart: it evaluates the rules anew after each popup, and so
    // finds what has become due meanwhile.
    if (!m_showing.IsRunning()) m_showing = StartSequence(ShowOneByOne());
}

void PopupMenuManager::QueuePermissionDialogIf(bool isValid)
{
    if (!isValid) return;
    // Both steps are needed: the flag makes the rule true, and erasing the entry lets the dialog
    // open a second time. The flag stays set while more important popups go first.
    m_isPermissionDialogDue = true;
    m_shown.erase(TriggerPopup::NotificationDialog);
    ShowDuePopups();
}

// Chooses each popup only when it can be shown, as another one may be due by then.
Sequence PopupMenuManager::ShowOneByOne()
{
    while (true) {
        co_await Until([this] { return IsScreenFree(); });
        // Nothing may wait between this call and `ShowPopup`: the rule for the gift also chooses
        // the gift, and the case for the tournament relies on a fee that still exists.
        const TriggerPopup next = GetValidPopupToTrigger();
        if (next == TriggerPopup::None) co_return;
        // Some rules can stay true after their popup has closed, for example if the player keeps
        // the generated name. Without this entry the same popup would open again in the next
        // round.
        m_shown.insert(next);
        ShowPopup(next);
        co_await Seconds(0.5); // some popups open after a delay
    }
}

bool PopupMenuManager::IsScreenFree() const
{
    // A popup on top of the first view makes the stack 2 high, so the next popup waits until that
    // one is closed. The splash and the ad cover may be absent, but the other instances must
    // exist, as they are dereferenced.
    const NavigationManager& navigation = *NavigationManager::Instance();
    const MenuScroller& pages = *MenuScroller::Instance();
    const AdFadeout* cover = AdFadeout::Instance();
    const bool isCovered = (m_splash && m_splash->IsActive()) || (cover && cover->IsAdRunning());
    const bool isGuided = TutorialTiler::IsRunningTutorial() || TutorialTiler::Instance()->IsSpeaking();
    // While a finger is down, it may be on a button that opens something else.
    return !isCovered && !isGuided && !Touch::IsHeld() && navigation.IsInitialised() &&
           !navigation.IsRunningViewAction() && navigation.StackSize() <= 1 && !pages.IsScolling() && !pages.IsLocked();
}

PopupMenuManager::TriggerPopup PopupMenuManager::GetValidPopupToTrigger()
{
    constexpr int GamesBeforeGifts = 4;

    const auto player = UserMethods::Player();
    // Returning `None` ends the sequence, so a later event has to start it again. The check for
    // null also protects the rule below that dereferences `player`.
    if (!UserMethods::LoggedIn() || !player || CommonHelper::IsTutorial()) return TriggerPopup::None;
    // The most important popup comes first.
    const std::pair<TriggerPopup, std::function<bool()>> rules[] = {
        {TriggerPopup::DataWasDamaged, [] { return Preferences::Current().Get(OwnBackend::WasDamagedKey, 0) != 0; }},
        {TriggerPopup::UnpaidTournament, [] { return TournamentMethods::GetUnpaidFee().has_value(); }},
        {TriggerPopup::SelectUsername, [&] { return HasGeneratedName(*player); }},
        {TriggerPopup::TutorialHighlightQuest, [this] { return m_tutorialFlow->IsTutorialQuestValid(); }},
        {TriggerPopup::TutorialClaimReward, [this] { return m_tutorialFlow->IsClaimTutorialValid(); }},
        {TriggerPopup::TutorialShop, [this] { return m_tutorialFlow->IsShopTutorialValid(); }},
        {TriggerPopup::LevelUp, &LevelUpPopup::IsDue},
        {TriggerPopup::RateUsPopup, [this] { return IsRateUsDue(); }},
        {TriggerPopup::InviteFriend, [this] { return m_inviteFriendsPopup->IsInviteFriendsValid(); }},
        {TriggerPopup::NotificationDialog, [this] { return std::exchange(m_isPermissionDialogDue, false); }},
        {TriggerPopup::GiftPopup,
         [this] {
             // With fewer than four matches played, `IsGiftAvailable` isn't called, so no gift is
             // chosen either.
             return UserMethods::PlayerState().GamesPlayed >= GamesBeforeGifts && m_giftPopup->IsGiftAvailable();
         }},
    };
    // `m_shown` is checked before the rule, and the search stops at the first popup that is due.
    // Both matter because some rules change state: the one for `NotificationDialog` clears its
    // flag, and `IsRateUsDue` clears two preferences. If a new level and a gift are due together,
    // `LevelUp` is returned, and the gift isn't looked at until a later round.
    for (const auto& [trigger, isDue] : rules)
        if (!m_shown.contains(trigger) && isDue()) return trigger;
    return TriggerPopup::None;
}

// Also forgets that the last match was a good one, so that the player is asked for a rating only once after it.
bool PopupMenuManager::IsRateUsDue()
{
    // Has to be evaluated before the two preferences are cleared, since the result depends on
    // them.
    const bool isDue = m_rateUsPopup->IsRateUsDialogValid();
    Preferences::Current().Set("closeCallRound", 0);
    Preferences::Current().Set("rateusRoundPlayed", 0);
    return isDue;
}

void PopupMenuManager::ShowPopup(TriggerPopup trigger)
{
    switch (trigger) {
    case TriggerPopup::LevelUp:
        return m_levelUpPopup->PushLevelUp();
    case TriggerPopup::TutorialHighlightQuest:
        return m_tutorialFlow->OnChangeUsernameHidden(); // the guide points at the first challenge
    case TriggerPopup::TutorialClaimReward:
        return m_tutorialFlow->TriggerTellUserToOpenQuest(); // the guide leads to the challenge's reward
    case TriggerPopup::TutorialShop:
        return m_tutorialFlow->TriggerShopTutorial();
    case TriggerPopup::SelectUsername:
        return m_changeUsername->ShowSelectUserName();
    case TriggerPopup::RateUsPopup:
        return m_rateUsPopup->ShowRateUs();
    case TriggerPopup::InviteFriend:
        return NavigationManager::Instance()->Push(*m_inviteFriendsPopup->GetComponent<ViewController>());
    case TriggerPopup::NotificationDialog:
        return m_permissionDialog->TriggerPermissionDialog();
    case TriggerPopup::GiftPopup:
        return m_giftPopup->ShowGift();
    case TriggerPopup::DataWasDamaged:
        // The rule reads this key, so if it stayed, the alert would return when the menus are
        // loaded anew and `m_shown` is empty.
        Preferences::Current().Delete(OwnBackend::WasDamagedKey);
        return Alert::Instance()->ShowSimpleError(Text("alert.data_damaged.title"),
                                                  Text("alert.data_damaged.description"));
    case TriggerPopup::UnpaidTournament:
        // The fee has to be read before it is forgotten. The rule has just found one, so the
        // optional holds a value.
        OutOfCurrencyPopup::Instance()->Explain(Purchases::Answer::TooLittleMoney, *TournamentMethods::GetUnpaidFee());
        return TournamentMethods::ForgetUnpaidFee();
    case TriggerPopup::None:
        return;
    }
}
