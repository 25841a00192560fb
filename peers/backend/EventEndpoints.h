#pragma once

class Backend;

// Clients report here what players do. The events are only stored in the database.
void AddEventEndpoints(Backend& backend);
