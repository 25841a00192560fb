/*
 * Loads whole files into memory and converts, splits and decodes their text. Fields, Trim and the
 * two functions that take a character work on views, so what they hand back as text still points
 * into the caller's memory, which has to outlive it. ReadFile, FromLatin1 and ToLowerCase return
 * strings of their own.
 */
#include "tools/words/Text.h"

#include "words/Letters.h"

#include <unicode/unistr.h>

#include <cstdint>
#include <fstream>
#include <stdexcept>

std::string ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("can't read " + path.string());
    std::string text(std::filesystem::file_size(path), '\0');
    file.read(text.data(), static_cast<std::streamsize>(text.size()));
    return text;
}

std::string FromLatin1(std::string_view bytes)
{
    return Letters::ToText({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

std::vector<std::string_view> Fields(std::string_view line)
{
    std::vector<std::string_view> fields;
    while (true) {
        const size_t start = line.find_first_not_of(" \t");
        if (start == std::string_view::npos) return fields;
        const size_t end = std::min(line.find_first_of(" \t", start), line.size());
        fields.push_back(line.substr(start, end - start));
        line.remove_prefix(end);
    }
}

std::string_view Trim(std::string_view text)
{
    const size_t start = text.find_first_not_of(" \t");
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(" \t") + 1 - start);
}

std::string ToLowerCase(std::string_view text)
{
    std::string lower;
    icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())}).toLower().toUTF8String(lower);
    return lower;
}

char32_t TakeCharacter(std::string_view& text)
{
    const auto first = static_cast<uint8_t>(text.front());
    // The first byte tells the length, and the mask drops the bits that do so. "é" is C3 A9: the
    // length is 2, C3 & 1F gives 3, and 3 << 6 | 29 gives E9. The text mustn't be empty.
    const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    char32_t character = length == 1 ? first : first & (0x7F >> length);
    for (size_t i = 1; i < length && i < text.size(); ++i)
        character = character << 6 | (static_cast<uint8_t>(text[i]) & 0x3F);
    text.remove_prefix(std::min(length, text.size()));
    return character;
}

char32_t TakeLastCharacter(std::string_view& text)
{
    // Bytes of the form 10xxxxxx continue a character, so the loop goes back to the byte that
    // starts the last one. This needs a text with at least one byte.
    size_t start = text.size() - 1;
    while (start > 0 && (static_cast<uint8_t>(text[start]) & 0xC0) == 0x80)
        --start;
    std::string_view last = text.substr(start);
    text = text.substr(0, start);
    return TakeCharacter(last);
}
