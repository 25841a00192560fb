#pragma once

#include "platform/objects/Component.h"
#include "words/Language.h"

#include <vector>

class ClickableItem;
class TextMesh;
class ViewController;

// Steps through the offered languages in the settings. Texts follow at once; whatever else depends on the language is
// rebuilt with the scene when the settings close.
//
//     {"type": "LanguagePicker", "m_localeList": ["en", "sv"], "m_nextButton": "next", "m_previousButton": "previous",
//      "m_localeLabel": "name", "m_settings": "."}
class LanguagePicker : public Component {
public:
    void NextClicked() { Step(1); }
    void PreviousClicked() { Step(-1); }
    void LanguageSelected(Language language);
    // Shows the language as the selected one. Does nothing if it isn't offered.
    void SetCurrentLocale(Language language);
    void UpdateLanguageLabel();

protected:
    void OnStart() override;

private:
    void Step(int direction);
    void OnWillShow();
    void OnWillHide();
    void ReloadScene();

    std::vector<Language> m_localeList; // the offered languages, at least one
    Ref<ClickableItem> m_nextButton;
    Ref<ClickableItem> m_previousButton;
    Ref<TextMesh> m_localeLabel;
    Ref<ViewController> m_settings; // if not set, the scene is never rebuilt
    Ref<SceneObject> m_spinner;     // shown while the scene is rebuilt
    int m_currentLocaleIndex = 0;
    Language m_currentLanguageInApp = Language::en; // as it was when the settings were opened
    PUBLISH(LanguagePicker, Component, m_localeList, m_nextButton, m_previousButton, m_localeLabel, m_settings,
            m_spinner)
};
