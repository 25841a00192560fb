#pragma once

#include <cstdint>
#include <string_view>

namespace ZelCenterTool {

// What the help centre speaks. Help desks have languages of their own, so the numbers aren't the game's.
enum class Language : int32_t { EN_US = 0, ES = 2, DE = 4, FR = 5, SV = 7, IT = 9 };

namespace CultureName {

// "en-us", "sv", "de": what help desks call the language.
std::string_view GetCultureName(Language language);
// Of a culture that begins with the language's name: "sv-SE" is Swedish. English for any other.
Language GetLanguage(std::string_view culture);

} // namespace CultureName
} // namespace ZelCenterTool
