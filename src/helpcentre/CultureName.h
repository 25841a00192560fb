#pragma once

#include <cstdint>
#include <string_view>

namespace ZelCenterTool {

// The languages of the help centre, with the values that help desks use. The game's own `::Language` has others.
enum class Language : int32_t { EN_US = 0, ES = 2, DE = 4, FR = 5, SV = 7, IT = 9 };

namespace CultureName {

// Returns the help desk's name of the language, such as "en-us" or "sv".
std::string_view GetCultureName(Language language);
// Returns the language of a culture: Swedish for "sv-SE", and English for any that the help centre doesn't know.
Language GetLanguage(std::string_view culture);

} // namespace CultureName
} // namespace ZelCenterTool
