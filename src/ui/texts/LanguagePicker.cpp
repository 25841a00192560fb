/*
 * Lets the player step through a list of languages, each of which takes effect at once. A step
 * moves the index, stores the preference and loads the texts; the event that the provider then
 * raises leads back to `SetCurrentLocale`, so that other pickers follow too. If the settings close
 * with another language than they opened with, the current scene is loaded again.
 */
#include "ui/texts/LanguagePicker.h"

#include "platform/drawing/TextMesh.h"
#include "platform/log/Debug.h"
#include "platform/objects/Scenes.h"
#include "platform/touch/ClickableItem.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/navigation/ViewController.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

#include <algorithm>

REGISTER_COMPONENT(LanguagePicker)

void LanguagePicker::OnStart()
{
    m_nextButton->OnClick.Add(this, &LanguagePicker::NextClicked);
    m_previousButton->OnClick.Add(this, &LanguagePicker::PreviousClicked);
    if (m_settings) {
        m_settings->OnWillShow.Add(this, &LanguagePicker::OnWillShow);
        m_settings->OnWillHide.Add(this, &LanguagePicker::OnWillHide);
    }
    // Another picker may change the language.
    if (LanguageProvider* texts = LanguageProvider::Instance())
        texts->OnLanguageChanged.Add(this, [this] { SetCurrentLocale(LanguageSelection::GetAppLanguage()); });
    // The first offered language stays selected if the app's language isn't in the list.
    m_currentLocaleIndex = 0;
    m_currentLanguageInApp = LanguageSelection::GetAppLanguage();
    SetCurrentLocale(m_currentLanguageInApp);
    if (m_spinner) m_spinner->SetActive(false);
}

void LanguagePicker::Step(int direction)
{
    const int count = static_cast<int>(m_localeList.size());
    // With two languages, a step back from index 0 gives (0 + 2 - 1) % 2 = 1, the last one. The
    // list must not be empty, since `count` is the divisor.
    m_currentLocaleIndex = (m_currentLocaleIndex + count + direction) % count; // `+ count`: never negative
    LanguageSelected(m_localeList[static_cast<size_t>(m_currentLocaleIndex)]);
}

void LanguagePicker::LanguageSelected(Language language)
{
    const Language previous = LanguageSelection::GetAppLanguage();
    // Must come before the loading below, which reads the language from the preferences.
    LanguageSelection::SetAppLanguage(language);
    Debug::Log("Selected language " + std::string(NameOf(language)));
    if (language == previous) return;
    UpdateLanguageLabel();
    LanguageSelection::SetLocaliseFileFromLanguage(); // loads its texts
}

void LanguagePicker::SetCurrentLocale(Language language)
{
    const auto found = std::ranges::find(m_localeList, language);
    if (found != m_localeList.end()) m_currentLocaleIndex = static_cast<int>(found - m_localeList.begin());
    UpdateLanguageLabel();
}

void LanguagePicker::UpdateLanguageLabel()
{
    const Language shown = m_localeList[static_cast<size_t>(m_currentLocaleIndex)];
    m_localeLabel->SetText(LanguageProvider::GetNamedTextImmediate("ui.language." + std::string(NameOf(shown))));
}

// Keeps the language with which the settings open: if they close with another one, the scene is built anew.
void LanguagePicker::OnWillShow() { m_currentLanguageInApp = LanguageSelection::GetAppLanguage(); }

void LanguagePicker::OnWillHide()
{
    // A player who steps away and back to the same language keeps the scene.
    if (LanguageSelection::GetAppLanguage() == m_currentLanguageInApp) return;
    if (m_spinner) SceneObjectExtensions::CustomActivate(*m_spinner, /*active=*/true);
    ReloadScene();
}

void LanguagePicker::ReloadScene() { Scenes::Load(Scenes::GetCurrent()); }
