#pragma once

class Backend;

// Players ask here for a match, against a random opponent or a friend.
void AddRealtimeEndpoints(Backend& backend);
