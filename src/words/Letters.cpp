/*
 * Converts between UTF-8 and the two other forms of a letter: an ISO-8859-1 byte in words, and a
 * `char16_t` on tiles. Both conversions from a text to bytes share one decoder, which gives a
 * single byte for each character, so that positions in the result count letters and not UTF-8
 * bytes.
 */
#include "words/Letters.h"

namespace Letters {

namespace {

// Calls `callback` with the ISO-8859-1 byte of each character, or with "?" for a character without one.
template <class Callback>
void ForEachCharacter(std::string_view text, Callback callback)
{
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<uint8_t>(text[i]); // tells the length of a UTF-8 character
        // A stray continuation byte (0x80 to 0xBF) counts as a character of its own, and becomes
        // "?".
        const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        // Ä is C3 84 in UTF-8: C3 << 6 is 30C0, the low bits of 84 add 04, and the cast keeps the
        // lowest byte, C4.
        if (length == 2 && i + 1 < text.size() && first <= 0xC3) // up to U+00FF, the last of ISO-8859-1
            callback(static_cast<uint8_t>(first << 6 | (static_cast<uint8_t>(text[i + 1]) & 0x3F)));
        else
            callback(first < 0x80 ? first : uint8_t('?'));
        // Can go past the end if the last character is cut short, which ends the loop.
        i += length;
    }
}

} // namespace

std::vector<uint8_t> FromText(std::string_view text)
{
    std::vector<uint8_t> letters;
    // Enough for any text, as each character takes at least one byte.
    letters.reserve(text.size());
    ForEachCharacter(text, [&](uint8_t letter) { letters.push_back(letter); });
    return letters;
}

std::vector<uint8_t> UpperFromText(std::string_view text)
{
    std::vector<uint8_t> letters;
    letters.reserve(text.size());
    ForEachCharacter(text, [&](uint8_t letter) { letters.push_back(ToUpper(letter)); });
    return letters;
}

std::string ToText(std::span<const uint8_t> letters)
{
    std::string text;
    for (const uint8_t letter : letters)
        Append(text, letter);
    return text;
}

std::string ToText(char16_t letter)
{
    std::string text;
    if (letter < 0x80) {
        // The letter 0 gives a text with one null character, not an empty one.
        text = static_cast<char>(letter);
    } else if (letter < 0x800) {
        // For example, Ö is D6: its upper bits give C0 | 3 = C3, its lower six bits give 80 | 16 =
        // 96.
        text = {static_cast<char>(0xC0 | letter >> 6), static_cast<char>(0x80 | (letter & 0x3F))};
    } else {
        text = {static_cast<char>(0xE0 | letter >> 12), static_cast<char>(0x80 | (letter >> 6 & 0x3F)),
                static_cast<char>(0x80 | (letter & 0x3F))};
    }
    return text;
}

char16_t FirstLetter(std::string_view text)
{
    // Gives 0 behind the end. That is no continuation byte, so a character that is cut short fails
    // the checks below, and an empty text returns 0.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0; };
    const auto isContinuation = [&](size_t i) { return (byte(i) & 0xC0) == 0x80; };
    // A character of one, two or three bytes.
    if (byte(0) < 0x80) return static_cast<char16_t>(byte(0));
    if (byte(0) >> 5 == 6 && isContinuation(1)) return static_cast<char16_t>((byte(0) & 0x1F) << 6 | (byte(1) & 0x3F));
    if (byte(0) >> 4 == 14 && isContinuation(1) && isContinuation(2))
        return static_cast<char16_t>((byte(0) & 0x0F) << 12 | (byte(1) & 0x3F) << 6 | (byte(2) & 0x3F));
    // Also reached by characters of four bytes, which don't fit into one `char16_t`.
    return 0;
}

uint8_t ToUpper(uint8_t letter)
{
    const bool plain = letter >= 'a' && letter <= 'z';
    // ä (E4) becomes Ä (C4). ß (DF) and ÿ (FF) are outside the range and stay as they are, since
    // ISO-8859-1 has no capital for them.
    const bool accented = letter >= 0xE0 && letter <= 0xFE && letter != 0xF7; // F7 is the division sign
    constexpr uint8_t FromUpperToLower = 0x20;
    return plain || accented ? letter - FromUpperToLower : letter;
}

} // namespace Letters
