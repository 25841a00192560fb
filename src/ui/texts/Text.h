#pragma once

#include <string>
#include <string_view>

// Returns the text in the player's language, from `LanguageProvider`.
std::string Text(std::string_view key);
// Puts `first` and `second` in place of {0} and {1}.
std::string Text(std::string_view key, std::string_view first, std::string_view second = "");
