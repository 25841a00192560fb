#pragma once

#include "platform/json/Record.h"

#include <array>
#include <cstddef>
#include <string_view>

// The languages that a match can be played in. Stored and sent by name.
enum class Language { en = 0, sv = 1, fr = 2, de = 3, it = 4, es = 5 };
ENUMERATORS(Language, en, sv, fr, de, it, es)

inline constexpr std::array<std::string_view, 6> LanguageNames = {"en", "sv", "fr", "de", "it", "es"};

inline std::string_view NameOf(Language language) { return LanguageNames[static_cast<size_t>(language)]; }
