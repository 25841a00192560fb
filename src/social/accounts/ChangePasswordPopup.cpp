/*
 * Checks two typed passwords, writes the new one into the logged-in player's record and sends that
 * record to the backend. `ConfirmClicked` keeps the old password in `previousPassword`;
 * `UpdateDone` either puts it back or closes the popup. In between, `SetWaiting` blocks the
 * confirm button, so that a second press can't replace `previousPassword` with the password that
 * is still waiting for its answer.
 */
#include "social/accounts/ChangePasswordPopup.h"

#include "connector/Encryption.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/UserMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(ChangePasswordPopup)

void ChangePasswordPopup::OnStart() { m_confirmButton->OnClick.Add(this, &ChangePasswordPopup::ConfirmClicked); }

void ChangePasswordPopup::OnEnable()
{
    SetWaiting(false);
    m_errorMessage->GetObject().SetActive(false);
    m_password->SetEmptyDisplayText(Text("ui.change_password.field_one"));
    m_secondPassword->SetEmptyDisplayText(Text("ui.change_password.field_second"));
    m_password->SetText("");
    m_secondPassword->SetText("");
}

bool ChangePasswordPopup::ValidatePasswordLength() const
{
    // Applies to both fields, and is checked before the comparison: "abcde" with "abcd" is
    // reported as too short, not as different.
    constexpr size_t MinLength = 5;

    return CountCharacters(m_password->GetText()) >= MinLength &&
           CountCharacters(m_secondPassword->GetText()) >= MinLength;
}

bool ChangePasswordPopup::ValidatePasswordMatching() const
{
    return m_password->GetText() == m_secondPassword->GetText();
}

void ChangePasswordPopup::ConfirmClicked()
{
    const auto player = UserMethods::Player();
    // Clicks come from `m_confirmButton`, but the lock is in `m_confrmButtonState`, so it has to
    // be asked here.
    if (!player || !m_confrmButtonState->IsInteractable()) return;
    if (!ValidatePasswordLength()) return ShowError("ui.change_password.wrong_lenth");
    if (!ValidatePasswordMatching()) return ShowError("ui.change_password.not_matching");
    // Comes before the record is changed, so that there is nothing to undo without a network.
    if (!Device::Current().IsNetworkReachable()) return ShowError("ui.change_password.error.description");
    SetWaiting(true);
    previousPassword = player->password;
    // Changes the logged-in player's own record. `UpdateDone` undoes that if the backend refuses.
    player->password = OstrelConnector::Encryption::Encode(m_password->GetText());
    UserMethods::UpdateUser(player,
                            WhileAlive(this, [this](const auto& user, const auto&) { UpdateDone(user != nullptr); }));
}

void ChangePasswordPopup::UpdateDone(bool succeeded)
{
    SetWaiting(false);
    if (!succeeded) {
        // Fetched anew, since the player may be logged out by the time the answer comes; then
        // there is no record to restore.
        if (const auto player = UserMethods::Player()) {
            player->password = previousPassword;
            UserMethods::PersistPlayer(player); // `UpdateUser` has stored the new password on this device
        }
        return ShowError("ui.change_password.error.description");
    }
    // `std::exchange` sets the flag and returns its old value, so the state is updated only if the
    // flag was false before; a later change of the password skips this.
    if (!std::exchange(UserMethods::PlayerState().UserSetPassword, true)) UserMethods::UpdatePlayerState();
    NavigationManager::Instance()->PopWhenIdle(*m_viewController);
}

// The player can't close the popup while it waits for the backend's answer.
void ChangePasswordPopup::SetWaiting(bool waiting)
{
    m_viewController->m_shadeDismissal = m_viewController->closeWithAndroidBackButton = !waiting;
    m_confrmButtonState->SetInteractable(!waiting);
    m_spinner->SetActive(waiting);
}

void ChangePasswordPopup::ShowError(std::string_view key)
{
    m_errorMessage->SetText(Text(key));
    m_errorMessage->GetObject().SetActive(true);
}
