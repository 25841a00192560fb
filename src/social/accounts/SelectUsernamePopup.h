#pragma once

#include "platform/objects/Singleton.h"

#include <string>
#include <string_view>

class ClickableItem;
class TextInputTW;
class ViewController;

// Asks the player to choose a name. It is for players who still have the name that the backend has given them.
class SelectUsernamePopup : public Singleton<SelectUsernamePopup> {
public:
    void ShowSelectUserName();
    // Keeps only letters, digits and a few signs: other players must be able to type the name.
    static std::string RemoveForbiddenCharacters(std::string_view text);

protected:
    void OnStart() override;

private:
    void OnTextChange(TextInputTW& input); // also removes forbidden characters from the field
    void UserNameSelected();               // sends the name, and closes the popup
    bool UsernameAllowed(std::string_view text) const;
    void UsernameUpdated();
    void PopIfShown();

    Ref<ViewController> m_viewController;
    Ref<ClickableItem> m_uiItem; // the button that confirms the name
    Ref<TextInputTW> m_inputField;
    int m_maxUsernameLength = 11;
    PUBLISH(SelectUsernamePopup, Singleton<SelectUsernamePopup>, m_viewController, m_uiItem, m_inputField,
            m_maxUsernameLength)
};
