#include "helpcentre/Localisation.h"

#include "ui/texts/LanguageProvider.h"
#include "ui/texts/LanguageSelection.h"

namespace ZelCenterTool::Localisation {

std::string GetString(std::string_view key)
{
    return LanguageProvider::GetNamedTextImmediate("helpcentre." + std::string(key));
}

std::string GetCurrentCultureName()
{
    const Language language = LanguageSelection::GetAppLanguage();
    return language == Language::en ? "en-us" : std::string(NameOf(language));
}

} // namespace ZelCenterTool::Localisation
