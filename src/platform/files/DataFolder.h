#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A folder of the app's own files. A write replaces the whole file or leaves the old one, whenever the process stops.
// Names are plain file names: none reaches outside the folder.
class DataFolder {
public:
    // When a write reaches the disk itself. `Now` also holds through a power cut, but takes several milliseconds on
    // many disks: too long for a frame.
    enum class Flush { Now, Later };

    // Creates the folder and its parents if they are missing.
    explicit DataFolder(std::filesystem::path path);

    const std::filesystem::path& Path() const { return m_path; }

    std::vector<std::string> List() const; // sorted
    bool Has(std::string_view name) const;
    std::optional<std::string> Read(std::string_view name) const;
    bool Write(std::string_view name, std::string_view bytes, Flush flush = Flush::Now) const;
    bool Delete(std::string_view name) const; // true when there was one

    // Locks the folder for this process until it ends. False if another process has locked it.
    bool Lock() const;

    static bool IsValidName(std::string_view name);

private:
    std::filesystem::path m_path;
};
