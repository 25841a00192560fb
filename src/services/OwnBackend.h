#pragma once

#include <string>
#include <string_view>

// The backend inside the game. It is used only if no server is configured.
class OwnBackend {
public:
    // Returns the server's address, from the command line or else from the settings for this build. Empty if neither
    // has an address: then this backend is used.
    static std::string GetConfiguredServer();

    // Preference: the player's user id at this backend, kept in case the backend's database is lost.
    static constexpr std::string_view PlayerIdKey = "ownPlayer";
    // Preference: 1 if the backend's database was damaged and the player hasn't been told yet.
    static constexpr std::string_view WasDamagedKey = "ownDataWasDamaged";
};
