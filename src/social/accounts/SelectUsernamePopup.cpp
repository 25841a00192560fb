/*
 * Lets the player type a name, filters it while they type, and sends it to the backend. Each
 * change of the field runs through `OnTextChange`, which removes forbidden characters and enables
 * the button only for an allowed length. Confirming checks the name again, sends a changed copy of
 * the player and closes the popup without waiting. The answer leads to `UsernameUpdated`, which
 * closes the popup if it is still on top.
 */
#include "social/accounts/SelectUsernamePopup.h"

#include "platform/objects/WhileAlive.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/player/UserMethods.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/widgets/ButtonStateDisplay.h"

REGISTER_COMPONENT(SelectUsernamePopup)

void SelectUsernamePopup::OnStart()
{
    Singleton::OnStart();
    m_inputField->SetMaxCharacterLength(m_maxUsernameLength);
    m_uiItem->OnClick.Add(this, &SelectUsernamePopup::UserNameSelected);
    m_inputField->OnTextChange.Add(this, &SelectUsernamePopup::OnTextChange);
    m_inputField->OnTextFinishedEditing.Add(this, &SelectUsernamePopup::OnTextChange);
    // Sets the button's state for the text that the field holds at the start, before the player
    // has edited anything.
    OnTextChange(*m_inputField);
    m_viewController->OnShown.Add(this, [this] { m_inputField->SetFocus(); });
}

void SelectUsernamePopup::ShowSelectUserName() { NavigationManager::Instance()->Push(*m_viewController); }

// Goes through the text by whole characters, not bytes, since letters such as "Å" take several
// bytes in UTF-8. Spaces and underscores are dropped too: "Åsa _1" becomes "Åsa1".
std::string SelectUsernamePopup::RemoveForbiddenCharacters(std::string_view text)
{
    constexpr std::string_view OtherCharacters = "ÅÖÄåöä+?!,:.-";

    std::string allowed;
    for (size_t offset = 0; offset < text.size();) {
        const size_t next = NextCharacter(text, offset);
        const std::string_view character = text.substr(offset, next - offset);
        if (std::isalnum(static_cast<unsigned char>(character[0])) ||
            OtherCharacters.find(character) != OtherCharacters.npos)
            allowed += character;
        offset = next;
    }
    return allowed;
}

void SelectUsernamePopup::OnTextChange(TextInputTW& input)
{
    // Writes to the field only if something was removed. If setting the text raises `OnTextChange`
    // again, that call finds nothing to remove, so it can't go on forever.
    if (std::string allowed = RemoveForbiddenCharacters(input.GetText()); allowed != input.GetText())
        input.SetText(allowed);
    m_uiItem->GetComponent<ButtonStateDisplay>()->SetInteractable(UsernameAllowed(input.GetText()));
}

bool SelectUsernamePopup::UsernameAllowed(std::string_view text) const
{
    // Counts characters, so that "Åsa" has length 3 although it takes 4 bytes in UTF-8.
    const size_t length = CountCharacters(text);
    return length >= 1 && length <= static_cast<size_t>(m_maxUsernameLength);
}

void SelectUsernamePopup::UserNameSelected()
{
    const auto player = UserMethods::Player();
    const std::string name = RemoveForbiddenCharacters(m_inputField->GetText());
    // Without a player or an allowed name nothing is sent, and the popup stays open.
    if (!player || !UsernameAllowed(name)) return;
    const auto renamed = std::make_shared<TarnwickUser>(*player); // the old name stays until the backend has agreed
    renamed->userNameForTag = name;
    UserMethods::UpdateUsername(renamed, WhileAlive(this, [this](const auto&, const auto&) { UsernameUpdated(); }));
    PopIfShown();
}

// Called when the backend has answered, even if it has refused the name.
void SelectUsernamePopup::UsernameUpdated()
{
    PopIfShown();                              // in case another view was moving when `UserNameSelected` tried
    m_viewController->m_shadeDismissal = true; // if the popup opens again, it can be closed without choosing a name
    AnalyticsManager::TrackTutorialFunnel(TutorialTrackingStep::Step_20_Select_Username);
}

// Pops only if this popup is the current view. It is called both after sending and after the
// answer, and the second call must not close a view that the player has opened since.
void SelectUsernamePopup::PopIfShown()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    if (navigation.CurrentView() == m_viewController.Get()) navigation.Pop();
}
