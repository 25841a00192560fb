#pragma once

class Backend;

// Clients get the game's configuration and the backend's time here.
void AddSettingsEndpoints(Backend& backend);
