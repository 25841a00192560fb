#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

// These functions read the words of each language from Debian packages. `packages` is the folder with the packages'
// unpacked files.

using TakeText = std::function<void(std::string_view text)>;

// Calls `take` with all words of a language except names, in their usual spelling. Some words come more than once.
void ForEachWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take);

// Calls `take` with the words that people write often, which include names.
void ForEachCommonWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take);

// Calls `take` with the words of the English lists of a kind, such as "words", "upper" or "proper-names". The larger
// the size of a list, the rarer are its words.
void ForEachEnglishWord(const std::filesystem::path& packages, std::string_view kind, int largestSize,
                        const TakeText& take);
