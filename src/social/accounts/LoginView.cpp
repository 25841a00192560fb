/*
 * Takes a name, a tag and a password, and asks the backend to log in with them. Input that fails
 * the checks, or a missing network, ends in a message before anything is sent. While a request
 * runs, the view is locked and shows a spinner. Success replaces the stored player and reloads the
 * game from its first scene; failure unlocks the view and leaves the current player untouched.
 */
#include "social/accounts/LoginView.h"

#include "connector/Utils.h"
#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(LoginView)

using OstrelConnector::ServerError;

namespace {

constexpr size_t MinTagLength = 3;

} // namespace

void LoginView::OnStart() { m_confirmButton->OnClick.Add(this, &LoginView::ConfirmClicked); }

// Starts from a clean state whenever the view is enabled: unlocked, without an old error, and with
// no name, tag or password left from an earlier attempt.
void LoginView::OnEnable()
{
    SetWaiting(false);
    m_errorMessage->GetObject().SetActive(false);
    m_username->SetEmptyDisplayText(Text("ui.login_view.username_field"));
    m_password->SetEmptyDisplayText(Text("ui.login_view.password_field"));
    for (const Ref<TextInputTW>& field : {m_username, m_password, m_tag})
        field->SetText("");
}

bool LoginView::ValidateInput() const
{
    return !m_username->GetText().empty() && !m_password->GetText().empty() &&
           CountCharacters(m_tag->GetText()) >= MinTagLength;
}

void LoginView::ConfirmClicked()
{
    // A request makes the button not interactable, so a second click can't send another one before
    // the answer arrives.
    if (!m_confirmButtonState->IsInteractable()) return;
    const std::string& tag = m_tag->GetText();
    // Names one problem at a time: first the empty name, then a tag under three characters such as
    // "12", and otherwise the password, which is the only check left.
    if (!ValidateInput())
        return ShowError(m_username->GetText().empty()         ? "ui.login_view.validate_username"
                         : CountCharacters(tag) < MinTagLength ? "ui.login_view.validate_user_tag"
                                                               : "ui.login_view.validate_password");
    if (!Device::Current().IsNetworkReachable()) return ShowError("ui.login_view.unknown_error");
    std::string name = m_username->GetText();
    std::erase(name, ' ');
    SetWaiting(true);
    m_errorMessage->GetObject().SetActive(false);
    // The tag may be typed with or without "#": "Ann Lee" with either "1234" or "#1234" is sent as
    // "AnnLee#1234".
    UserMethods::LoginWithUsername(
        name + (tag.find('#') == tag.npos ? "#" : "") + tag, m_password->GetText(),
        WhileAlive(this, [this](const auto& user, const auto& error) { OnAnswered(user, error); }));
}

// Deletes the data of the previous account only now that the login has succeeded.
void LoginView::OnAnswered(const std::shared_ptr<TarnwickUser>& user,
                           const std::shared_ptr<OstrelConnector::Error>& error)
{
    if (user) {
        // Logging out has to come before storing the new player, or it would log out the player
        // who has just logged in. This path doesn't call `SetWaiting(false)`, so the view stays
        // locked until the scene changes.
        UserMethods::LogOut(/*clearCache=*/true);
        UserMethods::PersistPlayer(user);
        GameConfigMethods::ForgetReceived();
        Scenes::Load("Splash");
        return;
    }
    SetWaiting(false);
    using OstrelConnector::Utils;
    ShowError(Utils::IsServerError(error, ServerError::WRONG_PASSWORD)    ? "ui.login_view.wrong_password"
              : Utils::IsServerError(error, ServerError::UNKOWN_USERNAME) ? "ui.login_view.wrong_username"
                                                                          : "ui.login_view.unknown_error");
}

// The player can't close the view while it waits, since the answer may log them in to the other account.
void LoginView::SetWaiting(bool waiting)
{
    auto& view = *GetComponent<ViewController>();
    view.m_shadeDismissal = view.closeWithAndroidBackButton = !waiting;
    m_spinner->SetActive(waiting);
    m_confirmButtonState->SetInteractable(!waiting);
}

void LoginView::ShowError(std::string_view key)
{
    m_errorMessage->SetText(Text(key));
    m_errorMessage->GetObject().SetActive(true);
}
