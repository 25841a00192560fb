#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

struct GermanTranslations;

// German writes nouns and names alike, with a capital; this tells them apart by what other lists say about them.
class GermanNames {
public:
    // The translations must live as long as this.
    GermanNames(const std::filesystem::path& packages, const GermanTranslations& translations);

    bool Contains(std::string_view word) const;

private:
    // What the spelling dictionary's entries for a form have in common.
    struct Origin {
        bool isCompoundPart = false; // of one entry at least; names aren't
        bool isPlain = true;         // no entry has endings but a genitive
    };
    using Words = std::unordered_set<std::string>;

    void ReadSpelling(const std::filesystem::path& packages);
    void ReadEnglishNames(const std::filesystem::path& packages);

    const GermanTranslations& m_translations;
    std::unordered_map<std::string, Origin> m_origins;
    Words m_englishNames;
    Words m_englishWords;
};
