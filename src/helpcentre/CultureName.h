#pragma once

#include <cstdint>
#include <string_view>

namespace ZelCenterTool {

// The languages of the help centre. Their numbers are those of help desks, not the game's own.
enum class Language : int32_t { EN_US = 0, ES = 2, DE = 4, FR = 5, SV = 7, IT = 9 };

namespace CultureName {

// "en-us", "sv", "de": what help desks call the language.
std::string_view GetCultureName(Language language);
// The language whose name the culture begins with: "sv-SE" is Swedish. English for any other.
Language GetLanguage(std::string_view culture);

} // namespace CultureName
} // namespace ZelCenterTool
