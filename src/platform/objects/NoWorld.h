#pragma once

class World;

// Takes the current world away from this thread for a while, as if it had never had one.
class NoWorld {
public:
    NoWorld();
    ~NoWorld();
    NoWorld(const NoWorld&) = delete;
    NoWorld& operator=(const NoWorld&) = delete;

private:
    World* m_previous;
};
