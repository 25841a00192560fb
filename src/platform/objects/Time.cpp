#include "platform/objects/Time.h"

#include "platform/objects/Scenes.h"
#include "platform/objects/WorldValue.h"

#include <chrono>
#include <ctime>

namespace {

constexpr double SteppedWorldStart = 1'793'613'600'000; // 2 November 2026, 10:00 UTC, in milliseconds since 1970

struct Clock : Object {
    double now = 0;
    float delta = 0;
    double sceneLoadedAt = 0;
    int64_t frames = 0;
    int targetFrameRate = 30;
    // The wall clock when `now` was 0, and how far local time is ahead of it, both in milliseconds.
    double utcStart = World::Current().Options().inRealTime ? MachineUtc() : SteppedWorldStart;
    int64_t localOffset = MachineOffset();

    Clock()
    {
        Scenes::OnLoaded().Add(this, [this](const std::string&) { sceneLoadedAt = now; });
    }

    static double MachineUtc()
    {
        const auto now = std::chrono::system_clock::now().time_since_epoch();
        return static_cast<double>(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
    }

    static int64_t MachineOffset()
    {
        const std::time_t now = std::time(nullptr);
        std::tm local = {};
        localtime_r(&now, &local);
        return local.tm_gmtoff * 1000;
    }

    void Move(double seconds)
    {
        ++frames;
        delta = static_cast<float>(seconds);
        now += seconds;
    }

    // Called every frame: the machine's clock may be set at any time, and runs on while the machine sleeps.
    void FollowMachine()
    {
        utcStart = MachineUtc() - now * 1000;
        localOffset = MachineOffset();
    }
};

const WorldValue<Clock> s_clock;

[[maybe_unused]] const bool s_hooked = World::AddStepHook(StepPhase::Clock, [](World& world, double seconds) {
    s_clock->Move(seconds);
    if (world.Options().inRealTime) s_clock->FollowMachine();
});

} // namespace

double Time::Now() { return s_clock->now; }
float Time::Delta() { return s_clock->delta; }
double Time::SinceSceneLoad() { return s_clock->now - s_clock->sceneLoadedAt; }
int64_t Time::FrameCount() { return s_clock->frames; }

// In the next two functions, 0.5 rounds to the nearest millisecond.
int64_t Time::Milliseconds() { return static_cast<int64_t>(s_clock->now * 1000 + 0.5); }
int64_t Time::UtcNow() { return static_cast<int64_t>(s_clock->utcStart + s_clock->now * 1000 + 0.5); }
void Time::SetUtcNow(int64_t milliseconds)
{
    s_clock->utcStart = static_cast<double>(milliseconds) - s_clock->now * 1000;
}
int64_t Time::LocalOffset() { return s_clock->localOffset; }

int Time::GetTargetFrameRate() { return s_clock->targetFrameRate; }
void Time::SetTargetFrameRate(int framesPerSecond) { s_clock->targetFrameRate = framesPerSecond; }
