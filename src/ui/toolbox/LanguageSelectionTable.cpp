/*
 * Picks a language in three passes, from the strongest rule to the weakest: a forced entry, one
 * whose locale string begins the device's locale, then one for the device's language alone. Within
 * a pass the first entry that fits wins, so the order of the table counts.
 */
#include "ui/toolbox/LanguageSelectionTable.h"

#include "platform/device/Device.h"
#include "platform/log/Debug.h"

#include <cctype>

REGISTER_COMPONENT(LanguageSelectionTable)

namespace {

// Turns both "en_GB" and "en-GB" into "engb", the form that the entries use.
std::string Normalised(std::string_view locale)
{
    std::string result;
    for (const unsigned char letter : locale)
        if (letter != '_' && letter != '-') result += static_cast<char>(std::tolower(letter));
    return result;
}

} // namespace

std::string LanguageSelectionTable::GetLanguageFor(std::string_view deviceLanguage, std::string_view locale) const
{
    // In each entry, `m_languagePostfix` is the language to select.
    DebugLog::Log("LOCALE IS: " + std::string(locale));
    for (const auto& entry : m_languageSelections)
        if (entry.m_force) {
            DebugLog::Log("FORCED SELECTING LANGUAGE: " + entry.m_languagePostfix);
            return entry.m_languagePostfix;
        }

    const std::string normalised = Normalised(locale);
    // An entry "en" also fits "engb", so "engb" must stand before it. Empty strings are skipped,
    // since every text starts with one.
    for (const auto& entry : m_languageSelections)
        if (!entry.m_localeString.empty() && normalised.starts_with(entry.m_localeString)) {
            DebugLog::Log("SELECTING LANGUAGE: " + entry.m_languagePostfix);
            return entry.m_languagePostfix;
        }

    for (const auto& entry : m_languageSelections)
        if (!entry.m_specificOnly && entry.m_systemLanguage == deviceLanguage) {
            DebugLog::Log("SELECTING LANGUAGE (loose): " + entry.m_languagePostfix);
            return entry.m_languagePostfix;
        }
    return {};
}

std::string LanguageSelectionTable::GetLanguageForCurrentSystemLocale() const
{
    const std::string locale = Device::Current().GetLocale();
    // A locale without a separator is used whole, since `substr` stops at the end.
    return GetLanguageFor(std::string_view(locale).substr(0, locale.find_first_of("_-")), locale);
}
