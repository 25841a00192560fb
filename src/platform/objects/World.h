#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// The order of one step of a world.
enum class StepPhase {
    Settle,     // background work that has ended is delivered, before the clock moves
    Clock,      // time moves on
    Input,      // touches, keys, messages from outside
    Start,      // components' OnStart
    Update,     // components' OnUpdate
    Motion,     // tweens and clips
    Sequences,  // sequences whose wait is over
    LateUpdate, // components' OnLateUpdate
    EndOfFrame, // sequences that wait for the end of the frame
    Scenes,     // scene changes
    Clean,      // destroyed objects give back their memory
};

struct WorldOptions {
    std::filesystem::path dataFolder; // where the app's files live; a temporary folder of the world's own if empty
    uint32_t randomSeed = 1;
    bool inRealTime = false;   // the game on screen: a step doesn't wait for background tasks
    std::string serverAddress; // of the backend; empty: as the settings say
};

// One client: its scenes, clocks, files and every static value of the game's classes. The game has one; a test makes as
// many as it needs and steps them in turn. A new world is the current one until it ends or another takes over.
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

    // One frame that takes `seconds` of real time.
    void Step(double seconds = 1.0 / 60.0);
    // Frames of a sixtieth of a second until that much time has passed.
    void Run(double seconds);
    // Steps until the condition holds; false if that takes longer than `limit` seconds of the world's time.
    bool RunUntil(const std::function<bool()>& condition, double limit = 60.0);
    // Tells every component that the game ends, then ends all scenes. Must not be called during a step. The destructor
    // calls it if nothing else has.
    void Quit();
    // Makes the main loop end the game after this frame.
    void RequestQuit() { m_wantsToQuit = true; }
    bool WantsToQuit() const { return m_wantsToQuit; }

    const std::filesystem::path& DataFolder() const { return m_dataFolder; }
    const WorldOptions& Options() const { return m_options; }

    // A module of the engine hooks itself into every world's step; hooks of one phase run in the order of `rank`.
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
    std::vector<void*> m_values;
    std::vector<std::shared_ptr<void>> m_owned; // ends last to first
};
