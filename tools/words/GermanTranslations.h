#pragma once

#include <filesystem>
#include <string>
#include <unordered_set>

// What a German–English word list says of German words. English writes only names with a capital, German all nouns.
struct GermanTranslations {
    using Words = std::unordered_set<std::string>;

    Words nouns; // common ones
    Words terms; // of nature, cooking and cloth, though their English begins with a name: "Hecht :: Northern pike"
    Words places;
    Words smallWords; // written with a small letter
};

GermanTranslations ReadGermanTranslations(const std::filesystem::path& packages);
