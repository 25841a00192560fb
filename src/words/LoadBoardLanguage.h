#pragma once

#include "platform/objects/Component.h"
#include "words/BoardLanguageSettings.h"

// The languages that a match can be played in.
class LoadBoardLanguage : public Component {
public:
    // Returns the settings of a match's language, as the match's state names it. If it is unknown, returns the first
    // one.
    std::shared_ptr<const BoardLanguageSettings> GetBoardLanguageSettings(std::string_view language) const;

private:
    std::vector<std::shared_ptr<const BoardLanguageSettings>> m_languageSettings;
    PUBLISH(LoadBoardLanguage, Component, m_languageSettings)
};
