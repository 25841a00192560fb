#pragma once

#include "words/Language.h"

#include <string>
#include <string_view>
#include <vector>

// The common words of a language, sorted by their bytes.
class WordList {
public:
    explicit WordList(Language language) : m_language(language) {}
    // Loads the resource "FreqList/" + name, which has a word on each line. If it is missing or not sorted, logs an
    // error and returns an empty list.
    static WordList Load(Language language, const std::string& name);

    // Replaces the words. If the new ones aren't sorted, keeps the old ones and returns false.
    bool UpdateWords(std::vector<std::string> words);
    // Whether the words are sorted. Logs an error if not.
    static bool Validate(const std::vector<std::string>& words);

    Language GetLanguage() const { return m_language; }
    std::string_view GetLanguageString() const { return NameOf(m_language); }
    const std::vector<std::string>& GetWords() const { return m_words; }
    bool ContainsWord(std::string_view word) const { return indexOf(word) != -1; }
    // Returns -1 if the list doesn't contain the word.
    int indexOf(std::string_view word) const;

private:
    Language m_language;
    std::vector<std::string> m_words;
};
