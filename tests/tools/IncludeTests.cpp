#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

namespace {

// What each file includes, by its path as others include it: "platform/objects/World.h".
using Includes = std::map<std::string, std::vector<std::string>>;

const Includes& AllIncludes()
{
    static const Includes includes = [] {
        const std::regex line(R"re(^\s*#\s*include\s*["<]([^">]+)[">])re");
        Includes found;
        // Files of `src` are included without their folder's name.
        for (const auto& [folder, prefix] : {std::pair{"src", ""}, {"peers", "peers/"}}) {
            if (!std::filesystem::exists(folder)) continue;
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
                const std::string extension = entry.path().extension().string();
                if (extension != ".h" && extension != ".cpp") continue;
                auto& list = found[prefix + entry.path().lexically_relative(folder).string()];
                std::ifstream file(entry.path());
                std::smatch match;
                for (std::string text; std::getline(file, text);)
                    if (std::regex_search(text, match, line)) list.push_back(match[1]);
            }
        }
        return found;
    }();
    return includes;
}

bool IsHeader(const std::string& file) { return file.ends_with(".h"); }
bool IsIn(const std::string& file, std::string_view folder) { return file.starts_with(folder); }

// Returns the files of a cycle to which the includes of `file` lead; empty if there is none. `path` holds the files
// that led here, `done` those that lead to no cycle.
std::vector<std::string> FindCycle(const std::string& file, std::vector<std::string>& path, std::set<std::string>& done)
{
    if (const auto seen = std::ranges::find(path, file); seen != path.end()) return {seen, path.end()};
    const auto found = AllIncludes().find(file);
    if (found == AllIncludes().end() || done.contains(file)) return {}; // the first: a library's header
    path.push_back(file);
    for (const std::string& next : found->second)
        if (auto cycle = FindCycle(next, path, done); !cycle.empty()) return cycle;
    path.pop_back();
    done.insert(file);
    return {};
}

// Returns the rooms in the order of CMakeLists.txt.
std::vector<std::string> ReadRooms()
{
    std::ifstream file("CMakeLists.txt");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    std::smatch list;
    std::regex_search(text, list, std::regex(R"(set\(TARNWICK_ROOMS\s([^)]+)\))"));
    std::istringstream names(list[1]);
    return {std::istream_iterator<std::string>(names), {}};
}

} // namespace

TEST(Includes, FormNoCycle)
{
    std::set<std::string> done;
    for (const auto& [file, includes] : AllIncludes()) {
        std::vector<std::string> path;
        EXPECT_EQ(FindCycle(file, path, done), std::vector<std::string>{}) << "these files include each other";
    }
}

// A room includes only from itself and from earlier rooms.
TEST(Includes, LeadOnlyToEarlierRooms)
{
    const std::vector<std::string> rooms = ReadRooms();
    ASSERT_FALSE(rooms.empty());
    const auto indexOfRoom = [&](const std::string& file) {
        return std::ranges::find(rooms, file.substr(0, file.find('/'))) - rooms.begin();
    };
    for (const auto& [file, includes] : AllIncludes()) {
        if (file == "main.cpp") continue; // belongs to no room
        EXPECT_LT(indexOfRoom(file), std::ssize(rooms))
            << file << " is in a folder that CMakeLists.txt doesn't list as a room";
        for (const std::string& include : includes) {
            EXPECT_FALSE(include.starts_with("..")) << file << " must name " << include << " by its path from src";
            if (AllIncludes().contains(include)) // not a library's header
                EXPECT_LE(indexOfRoom(include), indexOfRoom(file))
                    << file << " includes " << include << ", which belongs to a later room";
        }
    }
}

// Only `platform` includes headers of the system and of libraries that draw, play or connect. The JSON library takes
// long to compile, so no header outside `platform/json` includes it.
TEST(Includes, OfSystemHeadersStayInThePlatform)
{
    const std::regex systemHeader(
        "(SDL2?/.*|SDL.*\\.h|GLES\\d/.*|EGL/.*|GL/.*|curl/.*|openssl/.*|zlib\\.h|ft2build\\.h|"
        "sys/socket\\.h|netinet/.*|arpa/inet\\.h|netdb\\.h|spawn\\.h)");
    for (const auto& [file, includes] : AllIncludes())
        for (const std::string& include : includes) {
            if (include == "nlohmann/json.hpp")
                EXPECT_TRUE(IsIn(file, "platform/json/") || !IsHeader(file))
                    << file << " is a header and includes " << include;
            if (!IsIn(file, "platform/") && !IsIn(file, "peers/")) // the servers have sockets of their own
                EXPECT_FALSE(std::regex_match(include, systemHeader))
                    << file << " includes " << include << ", which only the platform may";
        }
}
