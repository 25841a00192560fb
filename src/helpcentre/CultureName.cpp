/*
 * One table serves both directions, from language to culture name and back.
 */
#include "helpcentre/CultureName.h"

#include <algorithm>
#include <utility>

namespace ZelCenterTool::CultureName {

namespace {

// Each Language needs a row here, because GetCultureName uses the row it finds without a check.
constexpr std::pair<Language, std::string_view> LanguageCultureNames[] = {
    {Language::EN_US, "en-us"}, {Language::ES, "es"}, {Language::DE, "de"},
    {Language::FR, "fr"},       {Language::SV, "sv"}, {Language::IT, "it"},
};

} // namespace

std::string_view GetCultureName(Language language)
{
    return std::ranges::find(LanguageCultureNames, language, &std::pair<Language, std::string_view>::first)->second;
}

Language GetLanguage(std::string_view culture)
{
    // "sv-SE" starts with "sv" and gives SV, while "en-GB" matches no row and ends at the English
    // default.
    for (const auto& [language, name] : LanguageCultureNames)
        if (culture.starts_with(name)) return language;
    return Language::EN_US;
}

} // namespace ZelCenterTool::CultureName
