#pragma once

#include <string>
#include <string_view>

// In the player's language, as `LanguageProvider` has it now.
std::string Text(std::string_view key);
// With {0} and {1} filled.
std::string Text(std::string_view key, std::string_view first, std::string_view second = "");
