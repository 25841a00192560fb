#pragma once

#include "platform/objects/NoWorld.h"

#include <cstdint>

class World;

// Held while the servers work for a client of the same process. They have no current world then, as on their own
// threads in the real game: code that needs one would otherwise pass every test, and fail for every player.
class ServerScope {
public:
    ServerScope();
    ~ServerScope();
    ServerScope(const ServerScope&) = delete;
    ServerScope& operator=(const ServerScope&) = delete;

    // The wall clock of the world that asks, for servers whose time is stepped by hand.
    static int64_t UtcNow();

private:
    World* m_previous;
    const NoWorld m_noWorld;
};
