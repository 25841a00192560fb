#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace {

std::string ReadFile(const std::filesystem::path& path)
{
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder)
{
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) files.push_back(entry.path());
    return files;
}

// All names that code, tests, tools and assets speak of, as "ui.play" or "icon_check", and the beginnings to which code
// adds the rest, as in "tier_" + name.
std::set<std::string> ReadNames()
{
    const auto isPart = [](char letter) {
        return std::isalnum(static_cast<uint8_t>(letter)) || letter == '_' || letter == '.';
    };
    std::set<std::string> names;
    for (const char* folder : {"src", "peers", "tests", "tools", "assets"})
        for (const auto& file : FilesBelow(folder)) {
            if (file.string().starts_with("assets/texts/") || file.string().starts_with("tools/words/")) continue;
            const std::string text = ReadFile(file);
            for (auto end = text.begin(); end != text.end();) {
                const auto start = std::find_if(end, text.end(), isPart);
                end = std::find_if_not(start, text.end(), isPart);
                std::string name(start, end);
                const bool isBeginning = start != text.begin() && *std::prev(start) == '"' &&
                                         std::string_view(end, text.end()).starts_with("\" +");
                if (!isBeginning) name.erase(name.find_last_not_of("._") + 1);
                names.insert(std::move(name));
            }
        }
    names.erase("ui."); // begins the text of every screen; code adds the hints of lists to it
    return names;
}

// Code may also add the rest to a name's beginning, name all but its last word, or use it in another colour.
bool IsUsed(const std::string& name, const std::set<std::string>& names)
{
    if (names.contains(name)) return true;
    for (size_t end = name.find_first_of("._"); end != name.npos; end = name.find_first_of("._", end + 1))
        if (names.contains(name.substr(0, end + 1))) return true;
    const size_t last = name.rfind('.');
    if (last != name.npos && names.contains(name.substr(0, last)) && names.contains(name.substr(last))) return true;
    const bool isBrother = name.ends_with("_yellow") || name.ends_with("_green");
    return isBrother && names.contains(name.substr(0, name.rfind('_')) + "_blue");
}

} // namespace

TEST(Assets, EachIsUsed)
{
    const std::set<std::string> names = ReadNames();
    for (const char* kind : {"art", "clips", "templates", "materials", "meshes", "shaders", "textures", "pictures"})
        for (const auto& file : FilesBelow(std::filesystem::path("assets") / kind))
            EXPECT_TRUE(IsUsed(file.stem(), names)) << "nothing shows " << file;

    const std::regex event(R"(\nevent (\w+)#?\n)");
    for (const auto& file : FilesBelow("assets/sounds")) {
        const std::string recipe = ReadFile(file);
        std::smatch other; // than the recipe's name
        const bool hasEvent = std::regex_search(recipe, other, event);
        EXPECT_TRUE(IsUsed(hasEvent ? other[1].str() : file.stem().string(), names)) << "nothing plays " << file;
    }

    for (const auto& file : FilesBelow("assets/texts/en")) {
        const auto texts = nlohmann::json::parse(ReadFile(file));
        for (const auto& [key, text] : texts.items()) {
            const std::string hint = key.starts_with("ui.") ? key.substr(3) : key; // as lists of hints name them
            EXPECT_TRUE(IsUsed(key, names) || names.contains(hint)) << "nobody says " << key;
        }
    }
}

// The build only names what a language lacks, so that a text can be tried in one of them first.
TEST(Assets, SpeakEveryLanguage)
{
    std::map<std::string, std::set<std::string>> speakers; // by key
    std::set<std::string> all;
    for (const auto& file : FilesBelow("assets/texts")) {
        const std::string language = file.parent_path().filename();
        if (language == "texts") continue; // the rules
        all.insert(language);
        const auto texts = nlohmann::json::parse(ReadFile(file));
        for (const auto& [key, text] : texts.items())
            speakers[key].insert(language);
    }
    for (const auto& [key, languages] : speakers)
        EXPECT_EQ(languages, all) << key;
}
