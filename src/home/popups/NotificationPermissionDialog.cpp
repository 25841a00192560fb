/*
 * Decides for three occasions whether the player may be asked to allow notifications, and runs the
 * dialog that asks. A check such as `IsChatDialogValid` stores its settings in
 * `m_currentSettings`, and `TriggerPermissionDialog` must come after such a check, since it
 * dereferences that pointer. Showing the dialog raises a stored count and time, which limit later
 * questions for the same occasion. The buttons and `OnDisable` end in `Answer`, which reports one
 * result per opened dialog.
 */
#include "home/popups/NotificationPermissionDialog.h"

#include "connector/Times.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/touch/ClickableItem.h"
#include "profile/ProfileImage.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/notifications/NotificationScheduler.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/TutorialTiler.h"

#include <utility>

REGISTER_COMPONENT(NotificationPermissionDialog)

namespace {

// The prefix keeps the occasions apart: with "chat" the count is stored as "chatTriggerCount".
// Another suffix would lose what is stored, and the count would start at 0 again.
std::string CountKey(const PermissionDialogSettings& settings) { return settings.preferenceKey + "TriggerCount"; }
std::string TimeKey(const PermissionDialogSettings& settings)
{
    return settings.preferenceKey + "LastTriggerTimestamp";
}

} // namespace

void NotificationPermissionDialog::OnStart()
{
    acceptButton->OnClick.Add(this, &NotificationPermissionDialog::Accept);
    declineButton->OnClick.Add(this, &NotificationPermissionDialog::Decline);
}

// ---- whether to ask ----

bool NotificationPermissionDialog::IsNotificationDialogValid(const PermissionDialogSettings& settings)
{
    if (NotificationScheduler::GetHasEnabledNotifications()) return false;
    // The first time doesn't count for `maxTriggers`.
    if (Preferences::Current().Get(CountKey(settings), int64_t{0}) > settings.maxTriggers) return false;
    // 0 means that the player was never asked. Times are in milliseconds, so a `cooldown` of 60
    // seconds blocks the question until 60000 have passed.
    const int64_t last = Preferences::Current().Get(TimeKey(settings), int64_t{0});
    return last == 0 || Time::UtcNow() - last >= settings.cooldown * Times::MillisecondsPerSecond;
}

// The next three functions also choose what `TriggerPermissionDialog` will show: `m_currentSettings`.

bool NotificationPermissionDialog::IsAddFriendDialogValid(const std::shared_ptr<TarnwickUser>& newFriend)
{
    // The pictures are set here because `TriggerPermissionDialog` isn't told who the friend is.
    m_currentSettings = &addFriendDialog;
    m_yourImage->SetProfileImage(UserMethods::Player(), /*checkForUpdatedPicture=*/false);
    m_friendImage->SetProfileImage(newFriend, /*checkForUpdatedPicture=*/false);
    return IsNotificationDialogValid(addFriendDialog);
}

bool NotificationPermissionDialog::IsChatDialogValid(int sentMessages)
{
    m_currentSettings = &sendChatMessageDialog;
    return sentMessages > 0 && IsNotificationDialogValid(sendChatMessageDialog);
}

bool NotificationPermissionDialog::IsClaimDialogValid()
{
    m_currentSettings = &claimRewardDialog;
    // `StoreLocked` is true until the guide has led the player through the shop.
    return !CommonHelper::IsTutorial() && !TutorialTiler::IsRunningTutorial() &&
           !UserMethods::PlayerState().StoreLocked && IsNotificationDialogValid(claimRewardDialog);
}

// ---- the dialog ----

void NotificationPermissionDialog::TriggerPermissionDialog()
{
    Preferences& preferences = Preferences::Current();
    // Counts the question when it is shown, whatever the answer. With `maxTriggers` at 2, the
    // stored counts 0, 1 and 2 still allow a question and 3 doesn't, which makes three in all.
    preferences.Set(CountKey(*m_currentSettings), preferences.Get(CountKey(*m_currentSettings), int64_t{0}) + 1);
    preferences.Set(TimeKey(*m_currentSettings), Time::UtcNow());
    preferences.Save();
    for (const PermissionDialogSettings* settings : {&addFriendDialog, &sendChatMessageDialog, &claimRewardDialog})
        settings->viewToShow->SetActive(settings == m_currentSettings);
    // A later check may change `m_currentSettings` while the dialog is open, so the answer is
    // reported for this copy.
    m_openDialog = m_currentSettings;
    NavigationManager::Instance()->Push(*m_viewController);
}

void NotificationPermissionDialog::Accept()
{
    NotificationScheduler::RegisterForNotifications();
    // Must come before the dialog closes: `OnDisable` then answers with a refusal, which is
    // dropped because this answer came first.
    Answer(PermissionAcceptState::Accept);
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

void NotificationPermissionDialog::Decline()
{
    Answer(PermissionAcceptState::Decline);
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

// The back key and a tap beside the dialog decline, too.
void NotificationPermissionDialog::OnDisable() { Answer(PermissionAcceptState::Decline); }

// Reports the first answer to a dialog, and ignores the others: closing the dialog always counts as a refusal.
void NotificationPermissionDialog::Answer(PermissionAcceptState state)
{
    // The pointer is also null if no dialog has been opened, so disabling the component then
    // reports nothing.
    if (const auto* settings = std::exchange(m_openDialog, nullptr))
        AnalyticsManager::TrackNotificationDialog(settings->preferenceKey, state);
}
