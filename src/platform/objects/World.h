#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The order of one step of a world.
enum class StepPhase {
    BackgroundResults, // the results of background tasks are handed over, before the clock moves
    Clock,             // time moves on
    Input,             // touches, keys, messages from outside
    Start,             // components' OnStart
    Update,            // components' OnUpdate
    Motion,            // tweens and clips
    Sequences,         // sequences whose wait is over
    LateUpdate,        // components' OnLateUpdate
    EndOfFrame,        // sequences that wait for the end of the frame
    Scenes,            // scene changes
    Clean,             // the memory of destroyed objects is freed
};

struct WorldOptions {
    std::filesystem::path dataFolder; // for the app's files; if empty, the world makes itself a temporary folder
    uint32_t randomSeed = 1;
    bool inRealTime = false;   // for the game on screen: follows the wall clock, and never waits for background tasks
    std::string serverAddress; // the backend's; if empty, the settings give it
};

// One client: its scenes, clocks, files and every value that would otherwise be static. The game has one world; a test
// makes as many as it needs and steps them one after the other. A new world becomes its thread's current one.
class World {
public:
    explicit World(WorldOptions options = {});
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    static World& Current();
    static bool HasCurrent();

    // Makes a world the current one of this thread for a while.
    class Scope {
    public:
        explicit Scope(World& world);
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        World* m_previous;
    };

    // Runs one frame, in which `seconds` pass.
    void Step(double seconds = 1.0 / 60.0);
    // Steps by a sixtieth of a second until `seconds` have passed.
    void Run(double seconds);
    // Steps until the condition holds; false if that takes longer than `limit` seconds of the world's time.
    bool RunUntil(const std::function<bool()>& condition, double limit = 60.0);
    // Calls the components' OnQuit, then destroys all objects. Must not be called during a step. The destructor calls
    // `Quit` if nobody else has.
    void Quit();
    // Makes the main loop end the game after this frame.
    void RequestQuit() { m_wantsToQuit = true; }
    bool WantsToQuit() const { return m_wantsToQuit; }

    const std::filesystem::path& DataFolder() const { return m_dataFolder; }
    const WorldOptions& Options() const { return m_options; }

    // Has the hook called in every step of every world; hooks of one phase run in the order of `rank`. Always returns
    // true, so that initialising a static variable can add a hook.
    using StepHook = void (*)(World& world, double seconds);
    static bool AddStepHook(StepPhase phase, StepHook hook, int rank = 0);

    // For `WorldValue`.
    static size_t NewValueIndex();
    void*& ValueAt(size_t index);
    void TakeOwnership(std::shared_ptr<void> value) { m_owned.push_back(std::move(value)); }

private:
    WorldOptions m_options;
    std::filesystem::path m_dataFolder;
    bool m_ownsDataFolder = false;
    bool m_hasQuit = false;
    bool m_wantsToQuit = false;
    std::vector<void*> m_values;                // by the index of their `WorldValue`; null: not created yet
    std::vector<std::shared_ptr<void>> m_owned; // the values' owners; destroyed from the last to the first
};
