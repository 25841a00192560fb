#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

struct GermanTranslations;

// Tells German names from other nouns, which also begin with a capital. Several word lists give hints.
class GermanNames {
public:
    // Keeps a reference to the translations.
    GermanNames(const std::filesystem::path& packages, const GermanTranslations& translations);

    bool Contains(std::string_view word) const;

private:
    // What the spelling dictionary's entries for a form have in common.
    struct Origin {
        bool isCompoundPart = false; // compounds contain the form, so it may be a common noun
        bool isPlain = true;         // has no ending but that of the genitive, as is usual for names
    };
    using Words = std::unordered_set<std::string>;

    void ReadSpelling(const std::filesystem::path& packages);
    void ReadEnglishNames(const std::filesystem::path& packages);

    const GermanTranslations& m_translations;
    std::unordered_map<std::string, Origin> m_origins;
    Words m_englishNames;
    Words m_englishWords;
};
