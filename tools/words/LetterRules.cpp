/*
 * Converts text to the letters for which a language has tiles, as ISO-8859-1. The constructor
 * works out the spelling of each character in advance, so ToWord only joins table entries and then
 * checks the result. An empty entry marks a character that can't be written. The two functions at
 * the end test the case of text and don't depend on a language.
 */
#include "tools/words/LetterRules.h"

#include "tools/words/Text.h"
#include "words/Letters.h"

#include <nlohmann/json.hpp>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <cstdint>

namespace {

// Returns the upper-case letter from A to Z that remains without the accent, or "" if none does.
std::string WithoutAccent(char32_t character)
{
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString parts;
    icu::Normalizer2::getNFDInstance(error)->getDecomposition(static_cast<UChar32>(character), parts);
    // The base letter comes first in a decomposition: "é" becomes "e" and an accent, hence "E". A
    // character that has none, such as "ø", is taken as it is, and gives "" if its capital isn't
    // ASCII.
    const char32_t letter = u_toupper(parts.isEmpty() ? static_cast<UChar32>(character) : parts.char32At(0));
    return letter < 0x80 ? std::string(1, static_cast<char>(letter)) : std::string();
}

// Returns the text in ISO-8859-1.
std::string Bytes(std::string_view text)
{
    const auto letters = Letters::FromText(text);
    return {letters.begin(), letters.end()};
}

} // namespace

LetterRules::LetterRules(const std::filesystem::path& settings, const std::filesystem::path& never, size_t longestWord)
    : m_longestWord(longestWord)
{
    const auto language = nlohmann::json::parse(ReadFile(settings));
    m_dictionaryName = language.at("m_dictionaryAssetName").get<std::string>();
    m_frequencyListName = language.at("m_freqListDictionaryName").get<std::string>();

    std::string tiles;
    for (const auto& letter : language.at("m_letterSetup"))
        tiles += Bytes(letter.at("m_character").get<std::string>());
    // Characters before "A" keep an empty spelling, so ToWord rejects text with spaces, digits or
    // hyphens.
    for (char32_t character = 'A'; character < m_spelling.size(); ++character) {
        std::string spelling = character == U'ß'                        ? "SS"
                               : character == U'œ' || character == U'Œ' ? "OE"
                               : character == U'æ' || character == U'Æ' ? "AE"
                                                                        : WithoutAccent(character);
        // A letter that has a tile keeps its accent.
        const char32_t upper = u_toupper(static_cast<UChar32>(character));
        // Tiles are single bytes, so a capital from 0x100 on has to be kept out: the cast would
        // turn it into a different character. With a tile for "Ä", "ä" is spelled "Ä", otherwise
        // "A".
        if (upper < 0x100 && tiles.find(static_cast<char>(upper)) != std::string::npos)
            spelling = static_cast<char>(upper);
        // A spelling counts only if there are tiles for all its letters, so "ß" needs an "S" tile
        // if it has none itself.
        if (spelling.find_first_not_of(tiles) == std::string::npos) m_spelling[character] = spelling;
    }

    // "Y" counts as a vowel in every language.
    for (const char vowel : Bytes(language.at("m_vowels").get<std::string>()) + 'Y')
        m_isVowel[static_cast<uint8_t>(vowel)] = true;

    if (std::filesystem::exists(never))
        ForEachField(ReadFile(never), [&](std::string_view word) { m_never.insert(Bytes(word)); });
}

std::optional<std::string> LetterRules::ToWord(std::string_view text) const
{
    std::string word;
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        if (character >= m_spelling.size() || m_spelling[character].empty()) return std::nullopt;
        word += m_spelling[character];
    }
    // Length and exclusion are judged by the spelling, not by `text`: "Straße" counts as seven
    // letters if "ß" is spelled "SS".
    if (word.size() < 2 || word.size() > m_longestWord || m_never.contains(word)) return std::nullopt;
    if (std::none_of(word.begin(), word.end(), [&](char letter) { return m_isVowel[static_cast<uint8_t>(letter)]; }))
        return std::nullopt;
    return word;
}

bool IsLowerCase(std::string_view text)
{
    // Characters without case pass, and so does empty text, which lets IsCapitalised accept a
    // single capital.
    while (!text.empty())
        if (u_isupper(static_cast<UChar32>(TakeCharacter(text)))) return false;
    return true;
}

bool IsCapitalised(std::string_view text)
{
    // TakeCharacter removes the first letter before IsLowerCase looks at the rest, so the order
    // matters. "Haus" passes, "USA" doesn't.
    return !text.empty() && u_isupper(static_cast<UChar32>(TakeCharacter(text))) && IsLowerCase(text);
}
