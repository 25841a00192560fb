#pragma once

#include "helpcentre/CultureName.h"

#include <string>

// The help centre uses the game's language, and the game's own texts.
namespace ZelCenterTool::Localisation {

// Returns the text whose key is "helpcentre." followed by `key`.
std::string GetString(std::string_view key);
Language GetCurrentLanguage();
std::string GetCurrentCultureName();

} // namespace ZelCenterTool::Localisation
