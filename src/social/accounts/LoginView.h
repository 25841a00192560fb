#pragma once

#include "platform/objects/Component.h"

#include <memory>
#include <string_view>

class ButtonStateDisplay;
class ClickableItem;
class SceneObject;
class TextInputTW;
class TextMesh;
struct TarnwickUser;
namespace OstrelConnector {
struct Error;
}

// Logs in to another account by name, tag and password. If that fails, the current player stays logged in.
class LoginView : public Component {
public:
    void ConfirmClicked();
    bool ValidateInput() const;

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void OnAnswered(const std::shared_ptr<TarnwickUser>& user, const std::shared_ptr<OstrelConnector::Error>& error);
    void SetWaiting(bool waiting); // for the backend's answer
    void ShowError(std::string_view key);

    Ref<TextInputTW> m_username;
    Ref<TextInputTW> m_password;
    Ref<TextInputTW> m_tag;
    Ref<ClickableItem> m_confirmButton;
    Ref<TextMesh> m_errorMessage;
    Ref<SceneObject> m_spinner;
    Ref<ButtonStateDisplay> m_confirmButtonState;
    PUBLISH(LoginView, Component, m_username, m_password, m_tag, m_confirmButton, m_errorMessage, m_spinner,
            m_confirmButtonState)
};
