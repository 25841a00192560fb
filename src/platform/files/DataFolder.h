#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A folder for the app's own files. If the process stops during a write, the file is either the old or the new one.
// Names are plain file names; the functions refuse any that could reach outside the folder.
class DataFolder {
public:
    // Whether a write waits until the bytes are on the disk itself. Only `Now` is safe against a power cut, but it
    // takes several milliseconds on many disks: too long for a frame.
    enum class Flush { Now, Later };

    // Creates the folder and its parents if they are missing.
    explicit DataFolder(std::filesystem::path path);

    const std::filesystem::path& Path() const { return m_path; }

    std::vector<std::string> List() const; // sorted
    bool Has(std::string_view name) const;
    std::optional<std::string> Read(std::string_view name) const;
    // Returns false, and leaves the old file, if the name is invalid or the disk is full or locked.
    bool Write(std::string_view name, std::string_view bytes, Flush flush = Flush::Now) const;
    bool Delete(std::string_view name) const; // whether there was such a file

    // Locks the folder for this process until the process ends. Returns false if another process has locked it.
    bool Lock() const;

    static bool IsValidName(std::string_view name);

private:
    std::filesystem::path m_path;
};
