#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>

// Decides which texts are words of the game in one language. A word has only letters for which there are tiles, has a
// vowel, and isn't too long for the board.
class LetterRules {
public:
    // `settings` is the game's own file for the language. `never` lists words to leave out; it needn't exist.
    LetterRules(const std::filesystem::path& settings, const std::filesystem::path& never, size_t longestWord);

    // Returns the word in upper case and ISO-8859-1, or nothing if the game can't use it. A letter loses its accent if
    // the language has no tile for the letter with the accent.
    std::optional<std::string> ToWord(std::string_view text) const;

    const std::string& DictionaryName() const { return m_dictionaryName; }
    const std::string& FrequencyListName() const { return m_frequencyListName; }

private:
    std::string m_dictionaryName;
    std::string m_frequencyListName;
    size_t m_longestWord;
    // The tiles' letters for each character up to U+017F, the last Latin letter that the languages need. Empty if there
    // are none.
    std::array<std::string, 0x180> m_spelling;
    std::array<bool, 256> m_isVowel = {};
    std::unordered_set<std::string> m_never;
};

bool IsLowerCase(std::string_view text);
bool IsCapitalised(std::string_view text);
