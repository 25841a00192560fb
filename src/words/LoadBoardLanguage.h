#pragma once

#include "platform/objects/Component.h"
#include "words/BoardLanguageSettings.h"

// The languages that a match can be played in.
class LoadBoardLanguage : public Component {
public:
    // Returns the settings of a match's language. `language` is its name in the match's state. Returns the first
    // settings if no language has that name.
    std::shared_ptr<const BoardLanguageSettings> GetBoardLanguageSettings(std::string_view language) const;

private:
    std::vector<std::shared_ptr<const BoardLanguageSettings>> m_languageSettings;
    PUBLISH(LoadBoardLanguage, Component, m_languageSettings)
};
