#pragma once

#include "words/Language.h"

#include <string>
#include <string_view>
#include <vector>

// The words in common use of one language, in ascending order of their bytes whatever the device's language.
class WordList {
public:
    explicit WordList(Language language) : m_language(language) {}
    // The resource "FreqList/" + name: a word a line. Empty, and logged, when it is missing or out of order.
    static WordList Load(Language language, const std::string& name);

    // Takes the words if they are in order.
    bool UpdateWords(std::vector<std::string> words);
    static bool Validate(const std::vector<std::string>& words);

    Language GetLanguage() const { return m_language; }
    std::string_view GetLanguageString() const { return NameOf(m_language); }
    const std::vector<std::string>& GetWords() const { return m_words; }
    bool ContainsWord(std::string_view word) const { return indexOf(word) != -1; }
    int indexOf(std::string_view word) const;

private:
    Language m_language;
    std::vector<std::string> m_words;
};
