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

// Brings the player's account to another device: the old one gives a code, the new one takes it. A page of the
// settings.
class LinkDevicePopup : public Component {
public:
    void OnShow();
    // The length of a code with its spaces.
    static int GetTokenLength();
    // Splits a code into groups, which are easier to read out.
    static std::string ParseToken(std::string token);

protected:
    void OnStart() override;

private:
    using Page = Ref<SceneObject>;

    static void Turn(const Page& from, const Page& to);
    void OnClickBack();
    void OnWillHide();

    void OnGiveCodeClicked();
    Sequence Tick();
    int64_t GetRemainingTimeSpan() const; // milliseconds

    void OnEnterCodeClicked();
    void OnTextChangeInputCode(TextInputTW& input);
    void ShowComplete(bool complete);
    void OnConfirmCodeClicked();
    void OnCodeAnswered(const std::shared_ptr<TarnwickUser>& user,
                        const std::shared_ptr<OstrelConnector::Error>& error);
    void AskToSwitchAccount(const Page& from);
    void ShowError(std::string_view key);

    void OnYesClicked();
    void OnNoClicked();
    void ReInitSceneAndLogin();

    Page m_linkDevice; // the choice between the two
    Page m_settingsContent;
    Page m_linkDeviceGiveCode;
    Page m_linkDeviceEnterCode;
    Page m_linkDeviceCodeExpired;
    Page m_linkDeviceWarningDialog;
    Page m_linkDeviceSucessDialog;
    Ref<ClickableItem> m_oldDeviceButton;
    Ref<ClickableItem> m_newDeviceButton;
    Ref<TextInputTW> m_enterCodeInput;
    Ref<SceneObject> m_notCorrectCodeButton; // shown instead of the next one until the code is complete
    Ref<SceneObject> m_confirmCodeButton;
    Ref<ClickableItem> m_confirmCodeClicked;
    Ref<TextMesh> m_codeText;
    Ref<TextMesh> m_timeStamp;
    Ref<TextMesh> m_titlePopup;
    Ref<TextMesh> m_newUsername;
    Ref<ClickableItem> m_yesClicked;
    Ref<ClickableItem> m_noClicked;
    Ref<ClickableItem> m_onSucessOKClicked;
    Ref<TextMesh> m_sucessUsername;
    Ref<ViewController> m_settingsView;
    Ref<SceneObject> m_spinner;
    Ref<SceneObject> m_spinnerLogin;
    Ref<TextMesh> m_errorCode;
    Color m_default;
    Color m_accept;
    Ref<Sprite> m_inputFrame; // in one of the two colours
    Ref<ClickableItem> m_backButtonuUItem;

    std::shared_ptr<OstrelConnector::AccountTokenResponse> linkCode;
    std::shared_ptr<TarnwickUser> m_newUser; // whose code was entered; kept until a yes or no, since a code works once
    bool m_alreadySent = false;
    bool m_hasStoppedUpdating = false; // friends, chats and challenges, until the popup closes
    RunningSequence m_countdown;
    RunningSequence m_reading; // runs while the player is still reading the question
    PUBLISH(LinkDevicePopup, Component, m_linkDevice, m_settingsContent, m_linkDeviceGiveCode, m_linkDeviceEnterCode,
            m_linkDeviceCodeExpired, m_linkDeviceWarningDialog, m_linkDeviceSucessDialog, m_oldDeviceButton,
            m_newDeviceButton, m_enterCodeInput, m_notCorrectCodeButton, m_confirmCodeButton, m_confirmCodeClicked,
            m_codeText, m_timeStamp, m_titlePopup, m_newUsername, m_yesClicked, m_noClicked, m_onSucessOKClicked,
            m_sucessUsername, m_settingsView, m_spinner, m_spinnerLogin, m_errorCode, m_default, m_accept, m_inputFrame,
            m_backButtonuUItem)
};
