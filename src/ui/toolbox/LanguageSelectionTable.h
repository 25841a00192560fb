#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Singleton.h"

#include <string>
#include <string_view>
#include <vector>

// Which language a device's locale stands for, before the player has chosen one.
class LanguageSelectionTable : public Singleton<LanguageSelectionTable> {
public:
    struct LanguageSelection {
        std::string m_systemLanguage;  // the device's language, "en"
        std::string m_localeString;    // how its locale begins, in lower case without separators: "engb"
        std::string m_languagePostfix; // the language it leads to
        bool m_force = false;          // whatever the device says
        bool m_specificOnly = false;   // only by the locale, not by the language alone
        FIELDS(LanguageSelection, m_systemLanguage, m_localeString, m_languagePostfix, m_force, m_specificOnly)
    };

    // Empty when no entry fits. The locale may be written "en_GB" or "en-GB".
    std::string GetLanguageFor(std::string_view deviceLanguage, std::string_view locale) const;
    std::string GetLanguageForCurrentSystemLocale() const;

private:
    std::vector<LanguageSelection> m_languageSelections;
    PUBLISH(LanguageSelectionTable, Singleton<LanguageSelectionTable>, m_languageSelections)
};
