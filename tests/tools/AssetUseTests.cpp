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

// Collects all names in code, tests, tools and assets, such as "ui.play" or "icon_check". Also collects the first parts
// of names that code completes: "tier_" of `"tier_" + name`.
std::set<std::string> ReadNames()
{
    const auto isNameCharacter = [](char character) {
        return std::isalnum(static_cast<uint8_t>(character)) || character == '_' || character == '.';
    };
    std::set<std::string> names;
    for (const char* folder : {"src", "peers", "tests", "tools", "assets"})
        for (const auto& file : FilesBelow(folder)) {
            if (file.string().starts_with("assets/texts/") || file.string().starts_with("tools/words/")) continue;
            const std::string text = ReadFile(file);
            for (auto end = text.begin(); end != text.end();) {
                const auto start = std::find_if(end, text.end(), isNameCharacter);
                end = std::find_if_not(start, text.end(), isNameCharacter);
                std::string name(start, end);
                const bool isFirstPart = start != text.begin() && *std::prev(start) == '"' &&
                                         std::string_view(end, text.end()).starts_with("\" +");
                // Unless code completes the name, a dot at its end is a full stop.
                if (!isFirstPart) name.erase(name.find_last_not_of("._") + 1);
                names.insert(std::move(name));
            }
        }
    // Code completes "ui." with names of hints. If "ui." stayed in the list, every text of a screen would count as
    // used.
    names.erase("ui.");
    return names;
}

// Returns whether code or assets use the name; `names` are all that they contain. These may have the name in two parts:
// as a beginning that code completes, or with its last word apart from the rest. A yellow or green sprite is used if
// the blue one is, since code changes the colour in its name.
bool IsUsed(const std::string& name, const std::set<std::string>& names)
{
    if (names.contains(name)) return true;
    for (size_t end = name.find_first_of("._"); end != name.npos; end = name.find_first_of("._", end + 1))
        if (names.contains(name.substr(0, end + 1))) return true;
    const size_t last = name.rfind('.');
    if (last != name.npos && names.contains(name.substr(0, last)) && names.contains(name.substr(last))) return true;
    const bool isOtherColour = name.ends_with("_yellow") || name.ends_with("_green");
    return isOtherColour && names.contains(name.substr(0, name.rfind('_')) + "_blue");
}

} // namespace

TEST(Assets, AreAllUsed)
{
    const std::set<std::string> names = ReadNames();
    for (const char* kind : {"art", "clips", "templates", "materials", "meshes", "shaders", "textures", "pictures"})
        for (const auto& file : FilesBelow(std::filesystem::path("assets") / kind))
            EXPECT_TRUE(IsUsed(file.stem(), names)) << "nothing uses " << file;

    // A sound's recipe may name the event that plays it; a "#" at the end stands for a number. Otherwise the event is
    // called like the file.
    const std::regex event(R"(\nevent (\w+)#?\n)");
    for (const auto& file : FilesBelow("assets/sounds")) {
        const std::string recipe = ReadFile(file);
        std::smatch eventName;
        const bool hasEvent = std::regex_search(recipe, eventName, event);
        EXPECT_TRUE(IsUsed(hasEvent ? eventName[1].str() : file.stem().string(), names)) << "nothing plays " << file;
    }

    for (const auto& file : FilesBelow("assets/texts/en")) {
        const auto texts = nlohmann::json::parse(ReadFile(file));
        for (const auto& [key, text] : texts.items()) {
            const std::string hint = key.starts_with("ui.") ? key.substr(3) : key; // lists of hints leave out "ui."
            EXPECT_TRUE(IsUsed(key, names) || names.contains(hint)) << "nothing shows the text " << key;
        }
    }
}

// The build only prints which texts a language lacks, so that a new text can be tried in one language first.
TEST(Assets, HaveEachTextInEveryLanguage)
{
    std::map<std::string, std::set<std::string>> languagesOfText; // by the text's key
    std::set<std::string> all;
    for (const auto& file : FilesBelow("assets/texts")) {
        const std::string language = file.parent_path().filename();
        if (language == "texts") continue; // the file rules.json
        all.insert(language);
        const auto texts = nlohmann::json::parse(ReadFile(file));
        for (const auto& [key, text] : texts.items())
            languagesOfText[key].insert(language);
    }
    for (const auto& [key, languages] : languagesOfText)
        EXPECT_EQ(languages, all) << "some languages lack the text " << key;
}
