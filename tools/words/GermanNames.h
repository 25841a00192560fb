#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

struct GermanTranslations;

// Tells German names from other nouns, which have a capital, too. It uses what several word lists say about them.
class GermanNames {
public:
    // Keeps a reference to the translations.
    GermanNames(const std::filesystem::path& packages, const GermanTranslations& translations);

    bool Contains(std::string_view word) const;

private:
    // What the spelling dictionary's entries for a form have in common.
    struct Origin {
        bool isCompoundPart = false; // an entry says that compounds contain it, so it's no name
        bool isPlain = true;         // no entry has an ending other than the genitive's, as is usual for names
    };
    using Words = std::unordered_set<std::string>;

    void ReadSpelling(const std::filesystem::path& packages);
    void ReadEnglishNames(const std::filesystem::path& packages);

    const GermanTranslations& m_translations;
    std::unordered_map<std::string, Origin> m_origins;
    Words m_englishNames;
    Words m_englishWords;
};
