#pragma once

#include <string>
#include <string_view>

// The backend inside the game, which is used if no server is set.
class OwnBackend {
public:
    // The server to use instead: the one from the command line, or the build's. Empty if there is neither.
    static std::string GetServerAddress();

    // Preference: the player's user id at this backend, kept in case the backend's database is lost.
    static constexpr std::string_view Player = "ownPlayer";
    // Preference: 1 if that database was damaged and the player hasn't been told yet.
    static constexpr std::string_view WasDamaged = "ownDataWasDamaged";
};
