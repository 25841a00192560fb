#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Word data holds a letter as one ISO-8859-1 byte; all other texts are UTF-8.
namespace Letters {

// Convert a text to ISO-8859-1 bytes. Characters that have none become "?".
std::vector<uint8_t> FromText(std::string_view text);
std::vector<uint8_t> UpperFromText(std::string_view text);

inline void Append(std::string& text, uint8_t letter)
{
    if (letter >= 0x80) text += static_cast<char>(0xC0 | letter >> 6);
    text += static_cast<char>(letter < 0x80 ? letter : 0x80 | (letter & 0x3F));
}
std::string ToText(std::span<const uint8_t> letters);

// Convert the letter of a tile to a text, and back. `FirstLetter` returns 0 if the text is empty or no valid UTF-8.
std::string ToText(char16_t letter);
char16_t FirstLetter(std::string_view text);

uint8_t ToUpper(uint8_t letter);

} // namespace Letters
