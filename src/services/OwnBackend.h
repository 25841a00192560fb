#pragma once

#include <string>
#include <string_view>

// The backend inside the game, which is used if no server is set.
class OwnBackend {
public:
    // The server that is used instead: the one from the command line, or the build's. Empty if there is neither.
    static std::string GetServerAddress();

    // Preference: the player's user id at this backend, kept in case the backend's database is lost.
    static constexpr std::string_view PlayerIdKey = "ownPlayer";
    // Preference: 1 if the backend's database was damaged and the player hasn't been told yet.
    static constexpr std::string_view WasDamagedKey = "ownDataWasDamaged";
};
