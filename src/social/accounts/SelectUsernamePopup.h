#pragma once

#include "platform/objects/Singleton.h"

#include <string>
#include <string_view>

class ClickableItem;
class TextInputTW;
class ViewController;

// Asks players who still have the name that the backend gave them for one of their own.
class SelectUsernamePopup : public Singleton<SelectUsernamePopup> {
public:
    void ShowSelectUserName();
    // Letters, digits and a few signs; other players must be able to type it.
    static std::string Allowed(std::string_view text);

protected:
    void OnStart() override;

private:
    void OnTextChange(TextInputTW& input);
    void UserNameSelected();
    bool UsernameAllowed(std::string_view text) const;
    void UsernameUpdated();
    void PopIfShown();

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_uiItem;
    Ref<TextInputTW> m_inputField;
    int m_maxUsernameLength = 11;
    PUBLISH(SelectUsernamePopup, Singleton<SelectUsernamePopup>, m_viewController, m_uiItem, m_inputField,
            m_maxUsernameLength)
};
