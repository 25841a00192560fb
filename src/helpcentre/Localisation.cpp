/*
 * Links the help centre to the game's texts and language.
 */
#include "helpcentre/Localisation.h"

#include "ui/texts/LanguageSelection.h"
#include "ui/texts/Text.h"

namespace ZelCenterTool::Localisation {

std::string GetString(std::string_view key) { return Text("helpcentre." + std::string(key)); }

// A game language that the help centre lacks becomes English here, and so in GetCurrentCultureName
// too.
Language GetCurrentLanguage() { return CultureName::GetLanguage(NameOf(LanguageSelection::GetAppLanguage())); }

std::string GetCurrentCultureName() { return std::string(CultureName::GetCultureName(GetCurrentLanguage())); }

} // namespace ZelCenterTool::Localisation
