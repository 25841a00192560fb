#pragma once

#include "platform/objects/Singleton.h"
#include "ui/pools/LoadableSystem.h"

#include <string>
#include <string_view>
#include <vector>

// Loads the registered systems one at a time when the game starts, each after those that it depends on.
class SystemLoader : public Singleton<SystemLoader> {
public:
    // `system` must be a `LoadableSystem`. Each is registered once, before the loader starts.
    void RegisterLoadable(Component& system, std::string_view name);
    // True if all that the system depends on has been loaded.
    bool ReadyToGo(const LoadableSystem& system) const;
    bool IsInitialised() const { return m_isInitialised; } // true once all systems are loaded

protected:
    void OnStart() override;

private:
    struct Registered {
        Ref<Component> component;
        LoadableSystem* system;
        std::string name;
    };
    Sequence LoadAll();

    std::vector<Registered> m_registeredSystems; // those still to load
    bool m_isInitialised = false;
    PUBLISH(SystemLoader, Singleton<SystemLoader>)
};
