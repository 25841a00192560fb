#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>

// By the rules of all languages: "größe" becomes "GRÖSSE".
std::string ToUpperCase(std::string_view text);

// Bytes that aren't UTF-8 become "�".
std::string ReplaceBadBytes(std::string_view text);

// Fills {0}, {1}, … of the format; what has no argument stays as it is. "{0:day;days}" becomes "1 day" or "3 days".
std::string FillText(std::string_view format, std::initializer_list<std::string_view> arguments);

// These count in UTF-8 characters. A place is the index of a character's first byte, or the end of the text.
size_t NextCharacter(std::string_view text, size_t place);
size_t PreviousCharacter(std::string_view text, size_t place);
size_t CountCharacters(std::string_view text);
// A text of more than `longest` characters ends after `kept` of them, with three dots.
std::string Shorten(std::string text, size_t longest, size_t kept);
