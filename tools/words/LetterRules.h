#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>

// What makes a text a word of the game in one language: letters that have a tile, a vowel, a length that fits.
class LetterRules {
public:
    // `settings` is the language's file that the game reads too, `never` a list of words to leave out, if there is one.
    LetterRules(const std::filesystem::path& settings, const std::filesystem::path& never, size_t longestWord);

    // Upper case, a byte a letter (ISO-8859-1). Letters that the language doesn't have lose their accents.
    std::optional<std::string> ToWord(std::string_view text) const;

    const std::string& DictionaryName() const { return m_dictionaryName; }
    const std::string& FrequencyListName() const { return m_frequencyListName; }

private:
    std::string m_dictionaryName;
    std::string m_frequencyListName;
    size_t m_longestWord;
    std::array<std::string, 0x180> m_spelling; // of each character; empty where it can't be spelt
    std::array<bool, 256> m_isVowel = {};
    std::unordered_set<std::string> m_never;
};

bool IsLowerCase(std::string_view text);
bool IsCapitalised(std::string_view text);
