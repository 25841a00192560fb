#include "social/accounts/LinkDevicePopup.h"

#include "connector/Times.h"
#include "connector/Utils.h"
#include "platform/device/Device.h"
#include "platform/drawing/Sprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/KestrinHost.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(LinkDevicePopup)

using OstrelConnector::ServerError;
using SceneObjectExtensions::CustomActivate;

namespace {

size_t CodeLength()
{
    return static_cast<size_t>(std::max(1, GameConfigMethods::GetGameConfig().linkDeviceCodeLength));
}

std::string WithoutSpaces(std::string code)
{
    std::erase(code, ' ');
    return code.substr(0, CodeLength());
}

std::string NameWithTag(const TarnwickUser& user)
{
    return user.GetUsernameTruncated() + (user.userNameDigitTag ? user.GetTag() : "");
}

} // namespace

void LinkDevicePopup::OnStart()
{
    m_oldDeviceButton->OnClick.Add(this, &LinkDevicePopup::OnGiveCodeClicked);
    m_newDeviceButton->OnClick.Add(this, &LinkDevicePopup::OnEnterCodeClicked);
    m_confirmCodeClicked->OnClick.Add(this, &LinkDevicePopup::OnConfirmCodeClicked);
    m_enterCodeInput->OnTextChange.Add(this, &LinkDevicePopup::OnTextChangeInputCode);
    m_enterCodeInput->OnTextFinishedEditing.Add(this, [this](TextInputTW&) { OnConfirmCodeClicked(); });
    m_yesClicked->OnClick.Add(this, &LinkDevicePopup::OnYesClicked);
    m_noClicked->OnClick.Add(this, &LinkDevicePopup::OnNoClicked);
    m_onSucessOKClicked->OnClick.Add(this, &LinkDevicePopup::ReInitSceneAndLogin);
    m_backButtonuUItem->OnClick.Add(this, &LinkDevicePopup::OnClickBack);
    // This popup is a page of the settings, which close as a whole.
    m_settingsView->OnWillHide.Add(this, &LinkDevicePopup::OnWillHide);
}

// ---- pages ----

void LinkDevicePopup::OnShow()
{
    for (const Page& page : {m_linkDeviceGiveCode, m_linkDeviceEnterCode, m_linkDeviceCodeExpired,
                             m_linkDeviceWarningDialog, m_linkDeviceSucessDialog, m_linkDevice})
        page->SetActive(false);
    GetObject().SetActive(true);
    CustomActivate(*m_linkDevice, true);
    m_titlePopup->SetText(ToUpperCase(Text("linkdevice.header.title")));
    m_errorCode->GetObject().SetActive(false);
    m_backButtonuUItem->GetObject().SetActive(true);
}

// Shows the new page once the old one has disappeared.
void LinkDevicePopup::SwitchPage(const Page& from, const Page& to)
{
    CustomActivate(*from, false, /*delay=*/{}, [to] { CustomActivate(*to, true); });
}

void LinkDevicePopup::OnClickBack()
{
    if (m_linkDevice->IsActive()) { // goes back to the first page of the settings
        CustomActivate(*m_linkDevice, false, /*delay=*/{}, [this] {
            m_titlePopup->SetText(ToUpperCase(Text("ui.settings.title")));
            GetObject().SetActive(false);
            CustomActivate(*m_settingsContent, true);
        });
        return;
    }
    for (const Page& page : {m_linkDeviceGiveCode, m_linkDeviceEnterCode, m_linkDeviceCodeExpired})
        if (page->IsActive()) return SwitchPage(page, m_linkDevice);
}

// ---- showing a code on the old device ----

// `m_timeStamp` shows how long the code can still be used, or an error.
void LinkDevicePopup::OnGiveCodeClicked()
{
    m_countdown.Stop(); // of the previous code
    m_codeText->SetText("");
    m_timeStamp->SetText("");
    m_spinner->SetActive(true);
    SwitchPage(m_linkDevice, m_linkDeviceGiveCode);
    if (!Device::Current().IsNetworkReachable()) {
        m_spinner->SetActive(false);
        return m_timeStamp->SetText(Text("ui.login_view.unknown_error"));
    }
    UserMethods::RequestLinkDeviceCode(WhileAlive(this, [this](const auto& answer, const auto&) {
        m_spinner->SetActive(false);
        linkCode = answer;
        if (!linkCode) return m_timeStamp->SetText(Text("ui.login_view.unknown_error"));
        m_codeText->SetText(ParseToken(linkCode->token.value_or("")));
        m_countdown = StartSequence(Tick());
    }));
}

// Splits a code into groups, so that it is easier to read.
std::string LinkDevicePopup::ParseToken(std::string token)
{
    if (token.size() % 3 == 0 && token.size() > 7) { // "ABC DEF GHI"
        token.insert(3, " ");
        token.insert(7, " ");
    } else if (token.size() % 2 == 0 && token.size() > 4) { // "ABCD EFGH"
        token.insert(4, " ");
    }
    return ToUpperCase(token);
}

int64_t LinkDevicePopup::GetRemainingTimeSpan() const
{
    return linkCode->expiration - CommonHelper::GetCurrentServerTime();
}

// Counts down until the code expires.
Sequence LinkDevicePopup::Tick()
{
    while (GetRemainingTimeSpan() >= Times::MillisecondsPerSecond) {
        const int64_t left = GetRemainingTimeSpan() / Times::MillisecondsPerSecond;
        const std::string minutes = std::to_string(left / 60 % 60), seconds = std::to_string(left % 60);
        m_timeStamp->SetText(
            Text("linkdevice.give_code.valid", minutes != "0" ? Text("linkdevice.give_code.minutes", minutes, seconds)
                                                              : Text("linkdevice.give_code.seconds", seconds)));
        co_await Seconds(1);
    }
    if (m_linkDeviceGiveCode->IsActive()) SwitchPage(m_linkDeviceGiveCode, m_linkDeviceCodeExpired);
}

// ---- entering the code on the new device ----

// Includes the spaces between groups, which `ParseToken` adds.
int LinkDevicePopup::GetTokenLength()
{
    const int length = static_cast<int>(CodeLength());
    return length + (length % 3 == 0 ? 2 : length % 2 == 0 ? 1 : 0);
}

void LinkDevicePopup::OnEnterCodeClicked()
{
    if (m_newUser) return AskToSwitchAccount(m_linkDevice);        // a code was accepted before the page was closed
    m_enterCodeInput->SetMaxCharacterLength(3 * GetTokenLength()); // a pasted code may have more spaces
    m_enterCodeInput->SetText("");
    m_enterCodeInput->SetEmptyDisplayText(Text("linkdevice.enter_code.input_field"));
    m_errorCode->GetObject().SetActive(false);
    m_spinnerLogin->SetActive(m_alreadySent); // the backend may still be checking the previous code
    ShowWhetherComplete(/*isComplete=*/false);
    SwitchPage(m_linkDevice, m_linkDeviceEnterCode);
}

void LinkDevicePopup::ShowWhetherComplete(bool isComplete)
{
    m_notCorrectCodeButton->SetActive(!isComplete);
    m_confirmCodeButton->SetActive(isComplete);
    m_inputFrame->SetColor(isComplete ? m_accept : m_default);
}

void LinkDevicePopup::OnTextChangeInputCode(TextInputTW& input)
{
    std::string code = ToUpperCase(WithoutSpaces(input.GetText()));
    ShowWhetherComplete(code.size() == CodeLength());
    if (CodeLength() % 3 == 0) { // "ABC DEF GHI"; codes of other lengths are shown without spaces here
        if (code.size() > 3) code.insert(3, " ");
        if (code.size() > 7) code.insert(7, " ");
    }
    input.SetText(code);
}

void LinkDevicePopup::OnConfirmCodeClicked()
{
    // A press of the button first ends the typing, which calls this function, too.
    if (m_alreadySent || m_newUser || !m_linkDeviceEnterCode->IsActive()) return;
    std::string code = WithoutSpaces(m_enterCodeInput->GetText());
    if (code.size() != CodeLength()) return ShowError("linkdevice.error.wrong_length");
    // The screens show codes in capitals, but the backend has them in lower case.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (!Device::Current().IsNetworkReachable()) return ShowError("ui.login_view.unknown_error");

    m_alreadySent = true;
    m_errorCode->GetObject().SetActive(false);
    if (ObserverHandler* observer = ObserverHandler::Instance()) observer->StopAllUpdating();
    m_hasStoppedUpdating = true; // `OnWillHide` starts the observer again
    m_spinnerLogin->SetActive(true);
    // `LoginWithCode` stores the other account as this device's. The current account has to be stored again, since the
    // player hasn't said yes yet. This is done even if the menus have been closed in the meantime.
    UserMethods::LoginWithCode(code, [popup = Ref<LinkDevicePopup>(this),
                                      current = UserMethods::Player()](const auto& user, const auto& error) {
        UserMethods::PersistPlayer(current);
        if (popup) popup->OnCodeAnswered(user, error);
    });
}

// By now, the player may have left the page, or the settings.
void LinkDevicePopup::OnCodeAnswered(const std::shared_ptr<TarnwickUser>& user,
                                     const std::shared_ptr<OstrelConnector::Error>& error)
{
    m_spinnerLogin->SetActive(false);
    m_alreadySent = false;
    m_newUser = user;
    const bool isOpen = NavigationManager::Instance()->HasViewControllerInStack(*m_settingsView);
    if (!isOpen || !GetObject().IsActive()) return OnWillHide(); // starts the observer again
    // On another page, an accepted code waits until the player returns: see `OnEnterCodeClicked`.
    if (!SceneObjectExtensions::IsActivated(*m_linkDeviceEnterCode)) return;
    if (!user) {
        const bool isUnknown = OstrelConnector::Utils::IsServerError(error, ServerError::INVALID_ACCOUNT_TOKEN);
        return ShowError(isUnknown ? "linkdevice.error.invalid_token" : "ui.login_view.unknown_error");
    }
    AskToSwitchAccount(m_linkDeviceEnterCode);
}

void LinkDevicePopup::AskToSwitchAccount(const Page& from)
{
    // The buttons "yes" and "no" appear where the player has just clicked, so they ignore clicks for a moment: the
    // second click of a double click is no answer.
    constexpr float DoubleClickTime = 0.5f;
    m_answerDelay = CallLater(DoubleClickTime, [] {});
    m_newUsername->SetText(NameWithTag(*m_newUser));
    m_backButtonuUItem->GetObject().SetActive(false);
    SwitchPage(from, m_linkDeviceWarningDialog);
}

void LinkDevicePopup::ShowError(std::string_view key)
{
    m_errorCode->SetText(Text(key));
    m_errorCode->GetObject().SetActive(true);
}

void LinkDevicePopup::OnYesClicked()
{
    if (m_answerDelay.IsRunning()) return;
    // It is too late to say yes once the settings are closing: `OnWillHide`, which would log in to the other account,
    // has run already.
    if (!m_newUser || !NavigationManager::Instance()->IsActiveView(m_settingsView.Get())) return;
    UserMethods::LogOut(/*clearCache=*/true);
    GameConfigMethods::ForgetReceived();
    UserMethods::PersistPlayer(m_newUser);
    m_sucessUsername->SetText(NameWithTag(*m_newUser));
    SwitchPage(m_linkDeviceWarningDialog, m_linkDeviceSucessDialog);
}

void LinkDevicePopup::OnNoClicked()
{
    if (m_answerDelay.IsRunning()) return;
    m_newUser = nullptr;
    NavigationManager& navigation = *NavigationManager::Instance();
    if (!navigation.IsRunningViewAction()) navigation.Pop(); // closes the settings
}

// Starts the game anew, with the account that is stored on this device.
void LinkDevicePopup::ReInitSceneAndLogin()
{
    GameConfigMethods::ForgetReceived();
    Scenes::Load("Splash");
    KestrinHost::Instance()->ReInit();
}

void LinkDevicePopup::OnWillHide()
{
    if (!UserMethods::LoggedIn()) return ReInitSceneAndLogin(); // the player has said yes
    if (!m_hasStoppedUpdating || m_alreadySent) return;         // no code was sent, or it is still being checked
    m_hasStoppedUpdating = false;
    if (ObserverHandler* observer = ObserverHandler::Instance()) observer->StartCheckOnlineStatus();
}
