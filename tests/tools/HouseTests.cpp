/*
 * Checks the include lines of the sources in `src` and `peers`: they may form no ring, lead only
 * to the same or an earlier room, and name certain system and library headers only in certain
 * places. The lines are read as text, once, into a map that all three tests share. Paths are
 * relative to the working directory, which must therefore be the one with CMakeLists.txt and the
 * two folders.
 */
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

// By path from the source folder, "platform/objects/World.h": what each file includes.
using Includes = std::map<std::string, std::vector<std::string>>;

const Includes& AllIncludes()
{
    static const Includes includes = [] {
        const std::regex line(R"re(^\s*#\s*include\s*["<]([^">]+)[">])re");
        Includes found;
        // Keys must look like the include lines: `src/platform/objects/World.h` becomes
        // "platform/objects/World.h", while files of `peers` keep their folder's name.
        for (const auto& [folder, prefix] : {std::pair{"src", ""}, {"peers", "peers/"}}) {
            if (!std::filesystem::exists(folder)) continue;
            for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
                const std::string extension = entry.path().extension().string();
                if (extension != ".h" && extension != ".cpp") continue;
                // This makes an entry even for a file that includes nothing, so a missing key
                // means a header from elsewhere, such as a library's.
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

// The files on the way from a header back to itself; empty if there is none.
std::vector<std::string> FindRing(const std::string& file, std::vector<std::string>& way, std::set<std::string>& done)
{
    // This comes before the look into `done`. With a, b, c on the way and b next, the ring is b,
    // c.
    if (const auto seen = std::ranges::find(way, file); seen != way.end()) return {seen, way.end()};
    const auto found = AllIncludes().find(file);
    if (found == AllIncludes().end() || done.contains(file)) return {};
    way.push_back(file);
    // When a ring is found, `way` keeps its entries, so each search needs a fresh one.
    for (const std::string& next : found->second)
        if (auto ring = FindRing(next, way, done); !ring.empty()) return ring;
    way.pop_back();
    // Only files whose includes all came back without a ring get here, so later searches can skip
    // them.
    done.insert(file);
    return {};
}

// From the ground up, as the build has them.
std::vector<std::string> ReadRooms()
{
    std::ifstream file("CMakeLists.txt");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    std::smatch list;
    // The list may span several lines. Without a match, the result is empty, which the test of the
    // rooms checks first.
    std::regex_search(text, list, std::regex(R"(set\(TARNWICK_ROOMS\s([^)]+)\))"));
    std::istringstream names(list[1]);
    return {std::istream_iterator<std::string>(names), {}};
}

} // namespace

TEST(House, HeadersFormNoRing)
{
    std::set<std::string> done;
    for (const auto& [file, includes] : AllIncludes()) {
        std::vector<std::string> way;
        EXPECT_EQ(FindRing(file, way, done), std::vector<std::string>{});
    }
}

// A room includes only from itself and from those before it.
TEST(House, DoorsLeadOneWay)
{
    const std::vector<std::string> rooms = ReadRooms();
    ASSERT_FALSE(rooms.empty());
    const auto place = [&](const std::string& file) {
        // A folder that isn't listed gets the index past the last room, which the check below
        // relies on.
        return std::ranges::find(rooms, file.substr(0, file.find('/'))) - rooms.begin();
    };
    for (const auto& [file, includes] : AllIncludes()) {
        if (file == "main.cpp") continue;
        EXPECT_LT(place(file), std::ssize(rooms)) << file << " lies in no room";
        for (const std::string& include : includes) {
            EXPECT_FALSE(include.starts_with("..")) << file << ": name " << include << " from the source folder";
            // Library headers have no room and would count as later than every one.
            if (AllIncludes().contains(include))
                EXPECT_LE(place(include), place(file)) << file << " includes " << include;
        }
    }
}

// What takes long to compile, or belongs to one machine, stays behind the engine layer.
TEST(House, OnlyThePlatformSeesTheMachine)
{
    // The whole include must match, not just a part of it.
    const std::regex machine("(SDL2?/.*|SDL.*\\.h|GLES\\d/.*|EGL/.*|GL/.*|curl/.*|openssl/.*|zlib\\.h|ft2build\\.h|"
                             "sys/socket\\.h|netinet/.*|arpa/inet\\.h|netdb\\.h|spawn\\.h)");
    for (const auto& [file, includes] : AllIncludes())
        for (const std::string& include : includes) {
            if (include == "nlohmann/json.hpp")
                EXPECT_TRUE(IsIn(file, "platform/json/") || !IsHeader(file))
                    << file << " is a header and includes " << include;
            if (!IsIn(file, "platform/") && !IsIn(file, "peers/")) // the servers' side has sockets of its own
                EXPECT_FALSE(std::regex_match(include, machine)) << file << " includes " << include;
        }
}
