#pragma once

#include <string>
#include <string_view>

// The help centre speaks the game's language, out of the game's own texts.
namespace ZelCenterTool::Localisation {

std::string GetString(std::string_view key);
// "en-us", "sv", "de": what help desks call the language.
std::string GetCurrentCultureName();

} // namespace ZelCenterTool::Localisation
