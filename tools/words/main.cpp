// Makes the game's word data. Each language gets the letter graph, the solver's list of the same words, the list of
// words that the game itself never lays, and the list of common words.

#include "tools/words/LetterGraphBuilder.h"
#include "tools/words/LetterRules.h"
#include "tools/words/Sources.h"
#include "tools/words/Text.h"
#include "words/LetterGraph.h"
#include "words/Letters.h"
#include "words/solver/WordCandidates.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <future>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

// Replaces the file as a whole, so that a running game can go on reading the old one.
template <class Bytes>
void WriteFile(const std::filesystem::path& path, const Bytes& bytes)
{
    std::filesystem::create_directories(path.parent_path());
    // The new file lies in the same folder, so that the rename stays within one file system.
    const std::filesystem::path newFile = path.string() + ".new";
    std::ofstream file(newFile, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    file.close();
    // Closing writes out what is still buffered, so this one test notices a failure to open, write
    // or close. It comes before the rename, which leaves the old file in place on an error.
    if (!file) throw std::runtime_error("can't write " + newFile.string());
    std::filesystem::rename(newFile, path);
}

// Returns the words that `forEach` finds and the game can use, sorted.
template <class ForEach>
std::vector<std::string> Collect(const LetterRules& rules, ForEach forEach)
{
    std::vector<std::string> words;
    forEach([&](std::string_view text) {
        if (auto word = rules.ToWord(text)) words.push_back(std::move(*word));
    });
    // Equal words must be neighbours for std::unique. They arise as sources overlap, and as ToWord
    // makes the same word of "Arm" and "arm".
    std::sort(words.begin(), words.end());
    words.erase(std::unique(words.begin(), words.end()), words.end());
    return words;
}

// Returns the words that match a pattern of the file, one on each line. Patterns are "WORD", "BEGINNING*", "*END" and
// "*WITHIN*".
std::string FindUnsaid(const std::vector<std::string>& words, const std::filesystem::path& patterns)
{
    std::vector<std::string> unsaid;
    ForEachField(ReadFile(patterns), [&](std::string_view pattern) {
        const bool anyStart = pattern.starts_with('*'), anyEnd = pattern.ends_with('*');
        // Each star takes one character off the length: "*ING*" has 5, so 3 are left from position
        // 1.
        const auto letters = Letters::FromText(pattern.substr(anyStart, pattern.size() - anyStart - anyEnd));
        const std::string part(letters.begin(), letters.end());
        for (const std::string& word : words) {
            // With a star at the end, the first occurrence counts; otherwise the part has to end
            // the word. Without a star at the start, the position must also be 0: "ING*" finds
            // "SINGING" at 1 and "RING" finds "STRING" at 6 - 4 = 2, so neither matches.
            const size_t start = anyEnd                 ? word.find(part)
                                 : word.ends_with(part) ? word.size() - part.size()
                                                        : word.npos;
            if (start != word.npos && (anyStart || start == 0)) unsaid.push_back(word);
        }
    });
    // A word can match several patterns but is listed once.
    std::sort(unsaid.begin(), unsaid.end());
    unsaid.erase(std::unique(unsaid.begin(), unsaid.end()), unsaid.end());
    std::string text;
    for (const std::string& word : unsaid)
        text += Letters::ToText(std::span(reinterpret_cast<const uint8_t*>(word.data()), word.size())) + '\n';
    return text;
}

std::string MakeLanguage(const std::string& language, const std::filesystem::path& packages,
                         const std::filesystem::path& resources, size_t longestWord)
{
    const LetterRules rules("assets/languages/" + language + ".json", "tools/words/never/" + language + ".txt",
                            longestWord);
    // The file with more words has to exist, even if it's empty, as ReadFile throws otherwise. Its
    // words go through the same rules as the others.
    const auto words = Collect(rules, [&](const auto& take) {
        ForEachWord(language, packages, take);
        ForEachField(ReadFile("tools/words/more/" + language + ".txt"), take);
    });
    const auto common = Collect(rules, [&](const auto& take) { ForEachCommonWord(language, packages, take); });

    const std::string graphFile = LetterGraphBuilder::Build(words);
    // This graph is made from the bytes that go into the file. The solver's list and the choice of
    // common words both use it, so they fit the dictionary.
    const auto graph = std::make_shared<LetterGraph>(std::as_bytes(std::span(graphFile)), language);
    WriteFile(resources / "Dictionaries" / rules.DictionaryName(), graphFile);
    WriteFile(resources / "Dictionaries" / (rules.DictionaryName() + "_cache"), Solver::WordCandidates::Write(graph));
    WriteFile(resources / "Dictionaries" / (rules.DictionaryName() + "_unsaid"),
              FindUnsaid(words, "tools/words/unsaid/" + language + ".txt"));

    size_t commonCount = 0;
    std::string commonList;
    for (const auto& word : common) {
        const auto letters = std::span(reinterpret_cast<const uint8_t*>(word.data()), word.size());
        // The common words come from another source and include names, so those that the graph
        // lacks are left out.
        if (!graph->ContainsWord(letters)) continue;
        commonList += Letters::ToText(letters) + '\n';
        ++commonCount;
    }
    WriteFile(resources / "FreqList" / rules.FrequencyListName(), commonList);
    // The file has 4 bytes for each node, after two numbers of 4 bytes.
    return language + ": " + std::to_string(words.size()) + " words, " + std::to_string(graphFile.size() / 4 - 2) +
           " graph nodes, " + std::to_string(commonCount) + " common words";
}

} // namespace

int main(int count, char** arguments)
try {
    if (count != 4) throw std::runtime_error("usage: make_words UNPACKED_PACKAGES RESOURCES LONGEST_WORD");
    std::vector<std::future<std::string>> languages;
    // The paths are relative, so the program must run in the folder that has "assets" and "tools".
    // A settings file's name gives the language: "sv.json" becomes "sv".
    for (const auto& settings : std::filesystem::directory_iterator("assets/languages"))
        languages.push_back(std::async(std::launch::async, MakeLanguage, settings.path().stem().string(), arguments[1],
                                       arguments[2], std::stoul(arguments[3])));
    // Results appear in the order in which the tasks were started, and get() rethrows a task's
    // exception. The other futures then wait for their tasks when the vector is destroyed, so the
    // error message comes after all languages have ended.
    for (auto& language : languages)
        std::puts(language.get().c_str());
} catch (const std::exception& exception) {
    std::fprintf(stderr, "make_words: %s\n", exception.what());
    return 1;
}
