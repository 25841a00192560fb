#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The read-only files that ship with the game, by path: "Dictionaries/en", "texts/sv.json".
class Resource {
public:
    virtual ~Resource() = default;
    virtual std::span<const std::byte> Bytes() const = 0;
    std::string_view Text() const;
};

namespace Resources {

// Maps the file into memory. Empty when there is none; any thread may call it and hold the result.
std::shared_ptr<const Resource> Load(std::string_view path);
// The paths of all files with that extension (".json") in a folder and below it, in their order.
std::vector<std::filesystem::path> List(std::string_view folder, std::string_view extension);

// The folder that paths start from: "resources" beside the program, unless a test or an option names another.
std::filesystem::path Folder();
void SetFolder(std::filesystem::path folder);

} // namespace Resources
