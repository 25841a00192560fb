#pragma once

#include "platform/json/Record.h"
#include "words/Language.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Reads the first letter of a text.
void ReadValue(const JsonValue& json, char16_t& letter);

// A language in which matches are played: its words, its tiles, and the sprites of its bonus squares. Authored in
// assets/languages/NAME.json.
class BoardLanguageSettings {
public:
    struct BoardLanguageLetter {
        char16_t m_character = 0;
        int32_t m_pointScore = 0;
        int32_t m_count = 0; // tiles in the bag
        FIELDS(BoardLanguageLetter, m_character, m_pointScore, m_count)
    };

    static constexpr size_t MinTilesForBonus = 7;
    // Templates refer to a language as "language:sv".
    static constexpr std::string_view AssetPrefix = "language";
    static std::shared_ptr<const BoardLanguageSettings> Load(std::string_view name);

    Language GetLanguage() const { return m_language; }
    const std::string& GetDictionaryReference() const { return m_dictionaryAssetName; }
    // The name of the `WordList` with the common words.
    const std::string& GetFrequenceReference() const { return m_freqListDictionaryName; }
    const std::string& GetVowels() const { return m_vowels; }
    // Returns the bonus for a move that places so many tiles.
    int32_t GetLengthBonus(size_t tiles) const { return tiles >= MinTilesForBonus ? m_LengthBonus : 0; }
    // The sprites of the bonus squares.
    const std::string& GetDoubleLetterName() const { return m_doubleLetterName; }
    const std::string& GetTripleLetterName() const { return m_tripleLetterName; }
    const std::string& GetDoubleWordName() const { return m_doubleWordName; }
    const std::string& GetTripleWordName() const { return m_tripleWordName; }

    // In the order in which the bag is filled.
    const std::vector<BoardLanguageLetter>& GetLetters() const { return m_letterSetup; }
    // Returns -1 if no tile has that letter.
    int32_t GetScoreForLetter(char16_t letter) const;

    Language m_language = Language::en;
    std::string m_dictionaryAssetName;
    std::string m_freqListDictionaryName;
    std::string m_vowels;
    int32_t m_LengthBonus = 50;
    std::string m_doubleLetterName, m_tripleLetterName, m_doubleWordName, m_tripleWordName;
    std::vector<BoardLanguageLetter> m_letterSetup;
    FIELDS(BoardLanguageSettings, m_language, m_dictionaryAssetName, m_freqListDictionaryName, m_vowels, m_LengthBonus,
           m_doubleLetterName, m_tripleLetterName, m_doubleWordName, m_tripleWordName, m_letterSetup)
};
