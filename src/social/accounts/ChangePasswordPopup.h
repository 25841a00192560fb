#pragma once

#include "platform/objects/Component.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class ButtonStateDisplay;
class ClickableItem;
class SceneObject;
class TextInputTW;
class TextMesh;
class ViewController;

// Gives the account a password, typed twice, with which it can be reached from other devices.
class ChangePasswordPopup : public Component {
public:
    void ConfirmClicked();
    bool ValidatePasswordLength() const;
    bool ValidatePasswordMatching() const;

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void UpdateDone(bool succeeded);
    void SetWaiting(bool waiting);
    void ShowError(std::string_view key);

    Ref<ClickableItem> m_confirmButton;
    Ref<ButtonStateDisplay> m_confrmButtonState;
    Ref<TextInputTW> m_password;
    Ref<TextInputTW> m_secondPassword;
    Ref<TextMesh> m_errorMessage;
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_spinner;
    std::optional<std::string> previousPassword; // its hash
    PUBLISH(ChangePasswordPopup, Component, m_confirmButton, m_confrmButtonState, m_password, m_secondPassword,
            m_errorMessage, m_viewController, m_spinner)
};
