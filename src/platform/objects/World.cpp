/*
 * Keeps track of each thread's current world, runs a world's frames and owns its values until it
 * ends. `Step` calls the hooks, which all worlds share, with its own world as the current one, so
 * that code reached from a hook finds the right state through `Current`. On destruction the scenes
 * quit first, then the values go, then a temporary folder.
 */
#include "platform/objects/World.h"

#include "platform/objects/NoWorld.h"
#include "platform/objects/SceneTree.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <utility>

namespace {

thread_local World* s_current = nullptr;
thread_local std::vector<World*> s_worlds; // in the order in which they were made

struct RegisteredHook {
    StepPhase phase;
    int rank;
    World::StepHook hook;
};

// In the order in which a step calls them.
std::vector<RegisteredHook>& Hooks()
{
    // Created at the first call, because hooks are added while static variables of other files are
    // being initialised.
    static std::vector<RegisteredHook> hooks;
    return hooks;
}

std::filesystem::path MakeTemporaryFolder()
{
    std::string name = (std::filesystem::temp_directory_path() / "tarnwick-XXXXXX").string();
    if (!mkdtemp(name.data())) throw std::runtime_error("can't create a temporary folder like " + name);
    return name;
}

} // namespace

World::World(WorldOptions options) : m_options(std::move(options)), m_dataFolder(m_options.dataFolder)
{
    if (m_dataFolder.empty()) {
        m_dataFolder = MakeTemporaryFolder();
        m_ownsDataFolder = true;
    } else {
        std::filesystem::create_directories(m_dataFolder); // the first start on this machine
    }
    // Registered only once the folder exists: if the constructor throws before this, no pointer to
    // the world is left behind.
    s_worlds.push_back(this);
    s_current = this;
}

World::~World()
{
    {
        Scope scope(*this);
        Quit();
        while (!m_owned.empty()) {
            // Taken off the list before it is destroyed at the end of this pass, as its destructor
            // may add new values to `m_owned`.
            const std::shared_ptr<void> value = std::move(m_owned.back());
            m_owned.pop_back();
            // If a destructor asks for the same `WorldValue` again, a new value is created, and destroyed in its turn.
            std::ranges::replace(m_values, value.get(), static_cast<void*>(nullptr));
        }
    }
    std::erase(s_worlds, this);
    if (s_current == this) s_current = s_worlds.empty() ? nullptr : s_worlds.back();
    std::error_code ignored;
    if (m_ownsDataFolder) std::filesystem::remove_all(m_dataFolder, ignored);
}

World& World::Current()
{
    if (!s_current) throw std::logic_error("this thread has no world: only the main thread may touch the game");
    return *s_current;
}

bool World::HasCurrent() { return s_current != nullptr; }

World::Scope::Scope(World& world) : m_previous(std::exchange(s_current, &world)) {}
World::Scope::~Scope() { s_current = m_previous; }

NoWorld::NoWorld() : m_previous(std::exchange(s_current, nullptr)) {}
NoWorld::~NoWorld() { s_current = m_previous; }

void World::Step(double seconds)
{
    Scope scope(*this);
    for (const RegisteredHook& hook : Hooks())
        hook.hook(*this, seconds);
}

void World::Run(double seconds)
{
    // Without `Rounding`, the error of repeated subtraction could add a step of almost no length.
    // 0.04 seconds make two full frames and one of about 0.0067.
    constexpr double Frame = 1.0 / 60.0, Rounding = 1e-9;
    for (double left = seconds; left > Rounding; left -= Frame)
        Step(std::min(left, Frame));
}

bool World::RunUntil(const std::function<bool()>& condition, double limit)
{
    constexpr double Frame = 1.0 / 60.0;
    Scope scope(*this);
    // The condition is tested before the first step and again after the last, so a `limit` of 0
    // still tests it once.
    for (double passed = 0; !condition(); passed += Frame) {
        if (passed >= limit) return false;
        Step(Frame);
    }
    return true;
}

void World::Quit()
{
    if (std::exchange(m_hasQuit, true)) return;
    Scope scope(*this);
    SceneTree::Current().Quit();
}

bool World::AddStepHook(StepPhase phase, StepHook hook, int rank)
{
    auto& hooks = Hooks();
    // Finds the first hook that belongs later, so hooks of equal phase and rank stay in the order
    // in which they were added.
    const auto after = std::ranges::find_if(hooks, [&](const RegisteredHook& other) {
        return std::pair(other.phase, other.rank) > std::pair(phase, rank);
    });
    hooks.insert(after, {phase, rank, hook});
    return true;
}

size_t World::NewValueIndex()
{
    static size_t next = 0;
    return next++;
}

void*& World::ValueAt(size_t index)
{
    // Growing moves the slots, so a returned reference must not be kept across another call.
    if (index >= m_values.size()) m_values.resize(index + 1, nullptr);
    return m_values[index];
}
