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
    // The systems that must have been loaded before this one.
    virtual std::vector<const LoadableSystem*> GetDependencies() const = 0;
};
