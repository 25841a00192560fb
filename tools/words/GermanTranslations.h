#pragma once

#include <filesystem>
#include <string>
#include <unordered_set>

// German words, sorted by their kind. German writes all nouns with a capital, but English only names. So a
// German–English word list tells which German nouns are names.
struct GermanTranslations {
    using Words = std::unordered_set<std::string>;

    Words nouns; // without names
    Words terms; // nouns of nature, cooking and cloth whose translation has a capital: "Hecht :: Northern pike"
    Words places;
    Words lowerCaseWords; // all but nouns and names
};

GermanTranslations ReadGermanTranslations(const std::filesystem::path& packages);
