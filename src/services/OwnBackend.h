#pragma once

#include <string>
#include <string_view>

// The backend inside the game. It is used only if no server is configured.
class OwnBackend {
public:
    // Returns the address of the server that the command line names or, if it names none, the settings for this build.
    // Empty if neither names a server: then this backend is used.
    static std::string GetConfiguredServer();

    // Preference: the player's user id at this backend, kept in case the backend's database is lost.
    static constexpr std::string_view PlayerIdKey = "ownPlayer";
    // Preference: 1 if the backend's database was damaged and the player hasn't been told yet.
    static constexpr std::string_view WasDamagedKey = "ownDataWasDamaged";
};
