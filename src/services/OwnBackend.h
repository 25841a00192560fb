#pragma once

#include <string>
#include <string_view>

// The backend that the game brings itself, for when no server is set.
class OwnBackend {
public:
    // The server that is played on instead: the one that was asked for, or the build's. Empty without one.
    static std::string GetServerAddress();

    // Preferences of this device. The number that its player has at the own backend, whose database may be lost:
    static constexpr std::string_view Player = "ownPlayer";
    // 1 from when that database was found damaged until the player has been told:
    static constexpr std::string_view WasDamaged = "ownDataWasDamaged";
};
