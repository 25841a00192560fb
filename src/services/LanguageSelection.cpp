/*
 * Keeps the chosen language as a name in the preferences, and maps a device's locale to one of the
 * supported languages.
 */
#include "services/LanguageSelection.h"

#include "platform/files/Preferences.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace {

constexpr std::string_view PreferenceKey = "appLanguage";

std::string Upper(std::string_view text)
{
    std::string result(text);
    std::ranges::transform(result, result.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return result;
}

} // namespace

Language LanguageSelection::GetAppLanguage()
{
    const std::string name = Preferences::Current().Get(PreferenceKey, "en");
    const auto found = std::ranges::find(LanguageNames, name);
    // The position in `LanguageNames` is used as the enumerator's value, so both must keep the
    // same order.
    return found == LanguageNames.end() ? Language::en : static_cast<Language>(found - LanguageNames.begin());
}

void LanguageSelection::SetAppLanguage(Language language)
{
    Preferences::Current().Set(PreferenceKey, NameOf(language));
    Preferences::Current().Save();
}

Language LanguageSelection::GetLanguageFromString(std::string_view locale)
{
    const size_t separator = locale.rfind('_');
    const std::string language = Upper(locale.substr(0, separator));
    const std::string country = separator == locale.npos ? "" : Upper(locale.substr(separator + 1));
    const std::pair<Language, std::string_view> countries[] = {
        {Language::sv, "SE"}, {Language::fr, "FR"}, {Language::de, "DE"}, {Language::it, "IT"}, {Language::es, "ES"}};
    // The first rule that fits wins, by country or by language: "de_FR" gives French, as FR is
    // tested before the German rule, and "fr_DE" gives French, too, by its language.
    for (const auto& [result, code] : countries)
        if (country == code || language == Upper(NameOf(result))) return result;
    return Language::en;
}
