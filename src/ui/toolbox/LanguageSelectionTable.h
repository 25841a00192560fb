#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Singleton.h"

#include <string>
#include <string_view>
#include <vector>

// Finds the language for a device's locale, before the player has chosen one.
class LanguageSelectionTable : public Singleton<LanguageSelectionTable> {
public:
    // An entry of the table, unlike the component of the same name.
    struct LanguageSelection {
        std::string m_systemLanguage; // the device's language, "en"
        // The beginning of the device's locale, in lower case and without separators: "engb".
        std::string m_localeString;
        std::string m_languagePostfix; // the language to select
        bool m_force = false;          // always selects this entry
        bool m_specificOnly = false;   // `m_localeString` must match: the device's language alone isn't enough
        FIELDS(LanguageSelection, m_systemLanguage, m_localeString, m_languagePostfix, m_force, m_specificOnly)
    };

    // Returns an empty text if no entry fits. The locale may be written "en_GB" or "en-GB".
    std::string GetLanguageFor(std::string_view deviceLanguage, std::string_view locale) const;
    std::string GetLanguageForCurrentSystemLocale() const;

private:
    std::vector<LanguageSelection> m_languageSelections;
    PUBLISH(LanguageSelectionTable, Singleton<LanguageSelectionTable>, m_languageSelections)
};
