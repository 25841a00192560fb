#pragma once

#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/text/Guid.h"

#include <cstdint>
#include <filesystem>

// The files of a player as they are in the middle of whatever the game is doing: it could have been killed now.
class CopiedFiles {
public:
    explicit CopiedFiles(const World& world) : time(Time::UtcNow())
    {
        std::filesystem::copy(world.DataFolder(), folder, std::filesystem::copy_options::recursive);
    }
    ~CopiedFiles() { std::filesystem::remove_all(folder); }
    CopiedFiles(const CopiedFiles&) = delete;
    CopiedFiles& operator=(const CopiedFiles&) = delete;

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const int64_t time;
};
