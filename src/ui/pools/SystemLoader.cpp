/*
 * Loads the registered systems in the order of their dependencies, spread over many frames.
 * `OnStart` starts a sequence that picks the first listed system whose dependencies have all left
 * the list, starts it, waits for it and removes it. The list is thus also the record of unfinished
 * work: a removal is what frees the dependent systems.
 */
#include "ui/pools/SystemLoader.h"

#include "platform/log/Debug.h"
#include "platform/objects/Time.h"

#include <algorithm>

REGISTER_COMPONENT(SystemLoader)

void SystemLoader::RegisterLoadable(Component& system, std::string_view name)
{
    auto* loadable = dynamic_cast<LoadableSystem*>(&system);
    const bool isKnown =
        std::ranges::any_of(m_registeredSystems, [=](const auto& other) { return other.system == loadable; });
    if (!loadable || isKnown)
        return Debug::LogError("[SYSTEM LOADER] Can't register " + std::string(name) +
                               (isKnown ? " twice" : ": it has nothing to load"));
    m_registeredSystems.push_back({system, loadable, std::string(name)});
}

// If C depends on A and B, it becomes ready when both have left the list. A dependency that was
// never registered doesn't hold it back.
bool SystemLoader::ReadyToGo(const LoadableSystem& system) const
{
    const std::vector<const LoadableSystem*> dependencies = system.GetDependencies();
    // Only systems that are still to load are in the list.
    return std::ranges::none_of(m_registeredSystems, [&](const Registered& other) {
        return std::ranges::find(dependencies, other.system) != dependencies.end();
    });
}

void SystemLoader::OnStart()
{
    Singleton::OnStart();
    StartSequence(LoadAll());
}

Sequence SystemLoader::LoadAll()
{
    while (true) {
        std::erase_if(m_registeredSystems, [](const Registered& registered) { return !registered.component; });
        const auto ready = std::ranges::find_if(
            m_registeredSystems, [this](const Registered& registered) { return ReadyToGo(*registered.system); });
        if (ready == m_registeredSystems.end()) break;

        // A copy, because the list may change while the sequence waits, which would invalidate
        // `ready`.
        const Registered loading = *ready;
        DebugLog::Log("[SYSTEM LOADER] Loading system: " + loading.name);
        const int64_t begin = Time::Milliseconds();
        loading.system->StartLoad();
        // A component that is destroyed while it loads also ends the wait.
        while (loading.component && !loading.system->IsLoaded())
            co_await NextFrame();
        DebugLog::Log("[SYSTEM LOADER] Finished load: " + loading.name + " duration " +
                      std::to_string(Time::Milliseconds() - begin) + " ms");
        std::erase_if(m_registeredSystems, [&](const Registered& other) { return other.system == loading.system; });
        co_await NextFrame();
    }
    // Systems that remain wait for each other, such as A for B and B for A.
    if (!m_registeredSystems.empty())
        Debug::LogError("[SYSTEM LOADER] " + m_registeredSystems.front().name + " depends on itself");
    m_isInitialised = m_registeredSystems.empty();
}
