#pragma once

class World;

// While a NoWorld exists, its thread has no current world, like the threads of the servers.
class NoWorld {
public:
    NoWorld();
    ~NoWorld();
    NoWorld(const NoWorld&) = delete;
    NoWorld& operator=(const NoWorld&) = delete;

private:
    World* m_previous;
};
