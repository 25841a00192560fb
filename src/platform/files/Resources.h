#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The contents of a read-only file that ships with the game.
class Resource {
public:
    virtual ~Resource() = default;
    virtual std::span<const std::byte> Bytes() const = 0;
    std::string_view Text() const;
};

// Finds the files that ship with the game by their paths, such as "Dictionaries/en" or "texts/sv.json".
namespace Resources {

// Maps a file into memory. Returns null if there is none. May be called from any thread.
std::shared_ptr<const Resource> Load(std::string_view path);
// The paths of all files with that extension (".json") in a folder and below it, sorted.
std::vector<std::filesystem::path> List(std::string_view folder, std::string_view extension);

// The folder in which all these paths begin: "resources" beside the program, unless `SetFolder` has named another.
std::filesystem::path Folder();
void SetFolder(std::filesystem::path folder);

} // namespace Resources
