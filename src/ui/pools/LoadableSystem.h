#pragma once

#include <vector>

// A component that has something to load before the game goes on. It registers itself with the `SystemLoader` when it
// wakes.
class LoadableSystem {
public:
    virtual ~LoadableSystem() = default;
    virtual bool IsLoaded() const = 0;
    // May finish at once or take several frames.
    virtual void StartLoad() = 0;
    // What must have been loaded before.
    virtual std::vector<const LoadableSystem*> GetDependencies() const = 0;
};
