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

// Lets the player set a password, with which they can log in on other devices. It has to be typed twice.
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
    void SetWaiting(bool waiting); // for the backend's answer
    void ShowError(std::string_view key);

    Ref<ClickableItem> m_confirmButton;
    Ref<ButtonStateDisplay> m_confrmButtonState;
    Ref<TextInputTW> m_password;
    Ref<TextInputTW> m_secondPassword;
    Ref<TextMesh> m_errorMessage;
    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_spinner;
    std::optional<std::string> previousPassword; // encoded, as in the player's record
    PUBLISH(ChangePasswordPopup, Component, m_confirmButton, m_confrmButtonState, m_password, m_secondPassword,
            m_errorMessage, m_viewController, m_spinner)
};
