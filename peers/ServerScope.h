#pragma once

#include "platform/objects/NoWorld.h"

#include <cstdint>

class World;

// While this object exists, the calling thread works for the servers, and has no current world. In the real game the
// servers run on threads that never have a world. If tests gave them one, server code that needs a world would pass
// every test, and fail for every player.
class ServerScope {
public:
    ServerScope();
    ~ServerScope();
    ServerScope(const ServerScope&) = delete;
    ServerScope& operator=(const ServerScope&) = delete;

    // For tests: the servers' clock, which is that of the world that calls them.
    static int64_t UtcNow();

private:
    World* m_outerCaller;    // the world that called the servers in the enclosing scope, or null
    const NoWorld m_noWorld; // declared last: the constructor first looks for the current world
};
