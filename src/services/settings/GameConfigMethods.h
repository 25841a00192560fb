#pragma once

#include "platform/objects/Event.h"
#include "services/settings/GameConfig.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The game's configuration: from the server's settings, with defaults until they have come.
class GameConfigMethods {
public:
    static const GameConfig& GetGameConfig();
    static GameConfig GetConfig();

    // Reads it, and again after every settings reply.
    static void Init();
    static bool IsConfigReceived();
    // The next settings reply counts as the first one again.
    static void ForgetReceived();
    static Event<>& OnGameConfigReceive();

    static int32_t GetLevelForExperience(int32_t experience);
    static LevelConfig GetLevelConfigForExperience(int32_t experience);
    // Levels above the highest get the highest one's.
    static LevelConfig GetLevelConfigForLevel(int32_t level);

    static bool IsContentLocked(std::string_view content);
    static int32_t GetLevelForLockedContent(std::string_view content); // -1: always open
    static std::vector<std::string> GetItemLockedForLevel(int32_t level);
};
