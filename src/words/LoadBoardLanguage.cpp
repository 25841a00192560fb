#include "words/LoadBoardLanguage.h"

REGISTER_COMPONENT(LoadBoardLanguage)

std::shared_ptr<const BoardLanguageSettings>
LoadBoardLanguage::GetBoardLanguageSettings(std::string_view language) const
{
    if (language == "en_US") language = "en"; // the only locale that a match's state may contain
    for (const auto& settings : m_languageSettings)
        if (NameOf(settings->GetLanguage()) == language) return settings;
    return m_languageSettings.at(0); // for an unknown language
}
