#pragma once

#include <filesystem>
#include <string>
#include <unordered_set>

// German words, sorted by their kind. German writes all nouns with a capital, so a German–English word list tells which
// of them are names: their translations have a capital, too.
struct GermanTranslations {
    using Words = std::unordered_set<std::string>;

    Words nouns; // without names
    Words terms; // of nature, cooking and cloth, whose translation begins with a capital: "Hecht :: Northern pike"
    Words places;
    Words lowerCaseWords; // all but nouns and names
};

GermanTranslations ReadGermanTranslations(const std::filesystem::path& packages);
