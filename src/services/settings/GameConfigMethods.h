#pragma once

#include "platform/objects/Event.h"
#include "services/settings/GameConfig.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The game's configuration from the server's settings. Until those have come, it has defaults.
class GameConfigMethods {
public:
    static const GameConfig& GetGameConfig();
    static GameConfig GetConfig(); // parses the document anew, without the defaults and sums that `GetGameConfig` adds

    // Reads the configuration now, and again whenever new settings come.
    static void Init();
    // Whether the backend has sent settings in this run of the game.
    static bool IsConfigReceived();
    // Makes `IsConfigReceived` return false until new settings come.
    static void ForgetReceived();
    static Event<>& OnGameConfigReceive();

    static int32_t GetLevelForExperience(int32_t experience);
    static LevelConfig GetLevelConfigForExperience(int32_t experience);
    // For levels above the highest, returns the highest one.
    static LevelConfig GetLevelConfigForLevel(int32_t level);

    // Whether a level unlocks the content, also if the player has reached that level.
    static bool IsContentLocked(std::string_view content);
    static int32_t GetLevelForLockedContent(std::string_view content);    // -1: always open
    static std::vector<std::string> GetItemLockedForLevel(int32_t level); // what the level unlocks
};
