#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

// Where the words of the languages come from. `packages` is the folder into which the Debian packages were unpacked.

using TakeText = std::function<void(std::string_view text)>;

// All words of a language, without names, still spelt as usual. Some come more than once.
void ForEachWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take);

// Words that people write often, names among them.
void ForEachCommonWord(const std::string& language, const std::filesystem::path& packages, const TakeText& take);

// Words of English lists whose kind is "words", "upper" or "proper-names", up to a size: the larger, the rarer.
void ForEachEnglishWord(const std::filesystem::path& packages, std::string_view kind, int largestSize,
                        const TakeText& take);
