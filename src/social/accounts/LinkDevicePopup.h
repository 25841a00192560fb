#pragma once

#include "connector/UserRequests.h"
#include "platform/objects/Component.h"
#include "platform/objects/Math.h"

#include <memory>
#include <string>
#include <string_view>

class ClickableItem;
class SceneObject;
class Sprite;
class TextInputTW;
class TextMesh;
class ViewController;
struct TarnwickUser;

// Brings the player's account to another device: the old device shows a code, which the player enters on the new one.
// This is a page of the settings.
class LinkDevicePopup : public Component {
public:
    void OnShow();
    // The length of a code with its spaces.
    static int GetTokenLength();
    static std::string ParseToken(std::string token); // adds spaces to a code

protected:
    void OnStart() override;

private:
    using Page = Ref<SceneObject>;

    static void SwitchPage(const Page& from, const Page& to);
    void OnClickBack();
    void OnWillHide();

    void OnGiveCodeClicked();
    Sequence Tick();                      // counts down until the code expires
    int64_t GetRemainingTimeSpan() const; // milliseconds

    void OnEnterCodeClicked();
    void OnTextChangeInputCode(TextInputTW& input);
    void ShowWhetherComplete(bool isComplete);
    void OnConfirmCodeClicked();
    void OnCodeAnswered(const std::shared_ptr<TarnwickUser>& user,
                        const std::shared_ptr<OstrelConnector::Error>& error);
    void AskToSwitchAccount(const Page& from);
    void ShowError(std::string_view key);

    void OnYesClicked();
    void OnNoClicked();
    void ReInitSceneAndLogin();

    Page m_linkDevice;      // where the player chooses between showing and entering a code
    Page m_settingsContent; // the first page of the settings
    Page m_linkDeviceGiveCode;
    Page m_linkDeviceEnterCode;
    Page m_linkDeviceCodeExpired;
    Page m_linkDeviceWarningDialog; // asks whether to switch to the other account
    Page m_linkDeviceSucessDialog;
    Ref<ClickableItem> m_oldDeviceButton; // shows a code
    Ref<ClickableItem> m_newDeviceButton; // lets the player enter a code
    Ref<TextInputTW> m_enterCodeInput;
    Ref<SceneObject> m_notCorrectCodeButton; // shown instead of `m_confirmCodeButton` until the code is complete
    Ref<SceneObject> m_confirmCodeButton;
    Ref<ClickableItem> m_confirmCodeClicked; // a button, like all members that end in `Clicked`
    Ref<TextMesh> m_codeText;
    Ref<TextMesh> m_timeStamp; // how long the code can still be used, or an error
    Ref<TextMesh> m_titlePopup;
    Ref<TextMesh> m_newUsername; // in the question whether to switch to the account
    Ref<ClickableItem> m_yesClicked;
    Ref<ClickableItem> m_noClicked;
    Ref<ClickableItem> m_onSucessOKClicked;
    Ref<TextMesh> m_sucessUsername;
    Ref<ViewController> m_settingsView;
    Ref<SceneObject> m_spinner;      // shown while a code is requested
    Ref<SceneObject> m_spinnerLogin; // shown while the entered code is checked
    Ref<TextMesh> m_errorCode;       // says why the entered code wasn't accepted
    Color m_default;                 // of the frame while the code isn't complete
    Color m_accept;                  // of the frame once the code is complete
    Ref<Sprite> m_inputFrame;
    Ref<ClickableItem> m_backButtonuUItem;

    std::shared_ptr<OstrelConnector::AccountTokenResponse> linkCode; // the code that this device shows
    // The player whose code was entered, until the question whether to switch to their account is answered. Kept when
    // the page is closed, since a code works only once.
    std::shared_ptr<TarnwickUser> m_newUser;
    bool m_alreadySent = false;        // the backend is checking a code
    bool m_hasStoppedUpdating = false; // whether `ObserverHandler` has to be started again
    RunningSequence m_countdown;
    RunningSequence m_answerDelay; // while it runs, clicks on yes and no are ignored
    PUBLISH(LinkDevicePopup, Component, m_linkDevice, m_settingsContent, m_linkDeviceGiveCode, m_linkDeviceEnterCode,
            m_linkDeviceCodeExpired, m_linkDeviceWarningDialog, m_linkDeviceSucessDialog, m_oldDeviceButton,
            m_newDeviceButton, m_enterCodeInput, m_notCorrectCodeButton, m_confirmCodeButton, m_confirmCodeClicked,
            m_codeText, m_timeStamp, m_titlePopup, m_newUsername, m_yesClicked, m_noClicked, m_onSucessOKClicked,
            m_sucessUsername, m_settingsView, m_spinner, m_spinnerLogin, m_errorCode, m_default, m_accept, m_inputFrame,
            m_backButtonuUItem)
};
