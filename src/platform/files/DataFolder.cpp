#include "platform/files/DataFolder.h"

#include "platform/log/Debug.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <iterator>

namespace {

// The folder within the data folder in which files are written before they replace the old ones.
constexpr std::string_view Unfinished = ".unfinished";

bool WriteAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written <= 0) return false;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

} // namespace

DataFolder::DataFolder(std::filesystem::path path) : m_path(std::move(path))
{
    std::error_code fault;
    std::filesystem::create_directories(m_path / Unfinished, fault);
    if (fault) Debug::LogError("can't create the folder " + m_path.string() + ": " + fault.message());
}

std::vector<std::string> DataFolder::List() const
{
    std::vector<std::string> names;
    std::error_code fault;
    for (const auto& entry : std::filesystem::directory_iterator(m_path, fault))
        if (entry.is_regular_file(fault)) names.push_back(entry.path().filename());
    std::ranges::sort(names);
    return names;
}

bool DataFolder::Has(std::string_view name) const
{
    std::error_code fault;
    return IsValidName(name) && std::filesystem::is_regular_file(m_path / name, fault);
}

std::optional<std::string> DataFolder::Read(std::string_view name) const
{
    if (!Has(name)) return {};
    std::ifstream file(m_path / name, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    if (!file.good() && !file.eof()) return {};
    return bytes;
}

bool DataFolder::Write(std::string_view name, std::string_view bytes, Flush flush) const
{
    if (!IsValidName(name)) return false;
    const std::filesystem::path unfinished = m_path / Unfinished / name;
    const int file = open(unfinished.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // The bytes must be on the disk before the file replaces the old one: a power cut could otherwise leave an empty
    // file.
    const bool written = WriteAll(file, bytes) && (flush == Flush::Later || fdatasync(file) == 0);
    const bool closed = close(file) == 0;
    if (written && closed && rename(unfinished.c_str(), (m_path / name).c_str()) == 0) return true;
    unlink(unfinished.c_str());
    return false;
}

bool DataFolder::Delete(std::string_view name) const { return Has(name) && unlink((m_path / name).c_str()) == 0; }

bool DataFolder::Lock() const
{
    // Locks the folder itself, which needs no space on the disk. The folder stays open, and so locked, until the
    // process ends. If it can't be locked for another reason than another process, the game runs without a lock.
    const int folder = open(m_path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    return folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

bool DataFolder::IsValidName(std::string_view name)
{
    constexpr size_t LongestName = 255; // more is refused by the file system
    return !name.empty() && name != "." && name != ".." && name != Unfinished && name.size() <= LongestName &&
           name.find('/') == name.npos && name.find('\0') == name.npos;
}
