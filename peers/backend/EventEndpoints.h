#pragma once

class Backend;

// The log of what players do. It stays in the backend's database.
void AddEventEndpoints(Backend& backend);
