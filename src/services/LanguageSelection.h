#pragma once

#include "match/Language.h"

#include <string_view>

// The language that the player reads and plays in: a preference, kept by its name.
class LanguageSelection {
public:
    static Language GetAppLanguage(); // English for a name that isn't one
    static void SetAppLanguage(Language language);
    // For a device's "sv_SE". The country counts before the language of a later rule.
    static Language GetLanguageFromString(std::string_view locale);
};
