#include "platform/files/Resources.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <mutex>

std::string_view Resource::Text() const
{
    const auto bytes = Bytes();
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

namespace Resources {

namespace {

class MappedFile : public Resource {
public:
    MappedFile(void* address, size_t size) : m_address(address), m_size(size) {}
    ~MappedFile() override
    {
        if (m_size > 0) munmap(m_address, m_size);
    }
    std::span<const std::byte> Bytes() const override { return {static_cast<const std::byte*>(m_address), m_size}; }

private:
    void* m_address;
    size_t m_size;
};

std::mutex s_folderLock;
std::filesystem::path s_folder;

} // namespace

std::shared_ptr<const Resource> Load(std::string_view path)
{
    const int file = open((Folder() / path).c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return nullptr;

    struct stat status = {};
    std::shared_ptr<const Resource> resource;
    if (fstat(file, &status) == 0 && S_ISREG(status.st_mode)) {
        const auto size = static_cast<size_t>(status.st_size);
        void* address = size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : nullptr;
        if (address != MAP_FAILED) resource = std::make_shared<MappedFile>(address, size);
    }
    close(file);
    return resource;
}

std::vector<std::filesystem::path> List(std::string_view folder, std::string_view extension)
{
    const std::filesystem::path root = Folder();
    std::vector<std::filesystem::path> paths;
    std::error_code missing;
    for (const auto& file : std::filesystem::recursive_directory_iterator(
             root / folder, std::filesystem::directory_options::follow_directory_symlink, missing))
        if (file.path().extension() == extension) paths.push_back(file.path().lexically_relative(root));
    std::ranges::sort(paths);
    return paths;
}

std::filesystem::path Folder()
{
    std::lock_guard guard(s_folderLock);
    if (s_folder.empty()) s_folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "resources";
    return s_folder;
}

void SetFolder(std::filesystem::path folder)
{
    std::lock_guard guard(s_folderLock);
    s_folder = std::move(folder);
}

} // namespace Resources
