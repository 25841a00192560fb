#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>

// Uses the same rules in every language: "größe" becomes "GRÖSSE", and "i" becomes "I" in Turkish texts, too.
std::string ToUpperCase(std::string_view text);

// Bytes that aren't UTF-8 become "�".
std::string ReplaceBadBytes(std::string_view text);

// Puts the arguments in place of {0}, {1}, … in the format. "{0:day;days}" becomes "1 day" or "3 days". A
// placeholder without an argument, such as {5} if there are only two, stays as it is.
std::string FillText(std::string_view format, std::initializer_list<std::string_view> arguments);

// The next four functions go by characters, not by bytes. `offset` is that of a character's first byte, or the length
// of the text.
size_t NextCharacter(std::string_view text, size_t offset);
size_t PreviousCharacter(std::string_view text, size_t offset);
size_t CountCharacters(std::string_view text);
// If a text has more than `longest` characters, returns the first `kept` of them and three dots.
std::string Shorten(std::string text, size_t longest, size_t kept);
