#pragma once

#include "platform/objects/Component.h"
#include "words/BoardLanguageSettings.h"

// The languages that a match can be played in.
class LoadBoardLanguage : public Component {
public:
    // The match's language, as its state names it; the first of the list for an unknown one.
    std::shared_ptr<const BoardLanguageSettings> GetBoardLanguageSettings(std::string_view language) const;

private:
    std::vector<std::shared_ptr<const BoardLanguageSettings>> m_languageSettings;
    PUBLISH(LoadBoardLanguage, Component, m_languageSettings)
};
