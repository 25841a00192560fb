#include "helpcentre/Localisation.h"

#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

namespace ZelCenterTool::Localisation {

std::string GetString(std::string_view key)
{
    return LanguageProvider::GetNamedTextImmediate("helpcentre." + std::string(key));
}

Language GetCurrentLanguage() { return CultureName::GetLanguage(NameOf(LanguageSelection::GetAppLanguage())); }

std::string GetCurrentCultureName() { return std::string(CultureName::GetCultureName(GetCurrentLanguage())); }

} // namespace ZelCenterTool::Localisation
