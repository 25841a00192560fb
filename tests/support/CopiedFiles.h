#pragma once

#include "platform/objects/Time.h"
#include "platform/objects/World.h"
#include "platform/text/Guid.h"

#include <cstdint>
#include <filesystem>

// A copy of the player's files, made while the game runs. A game that starts with it is in the same state as if it had
// been killed at that moment.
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
    const int64_t time; // when they were copied, in milliseconds since 1970
};
