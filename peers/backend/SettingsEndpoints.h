#pragma once

class Backend;

// The game's configuration, and the backend's clock.
void AddSettingsEndpoints(Backend& backend);
