// Starts the game several times in a hidden window, for a player who has accepted the terms, until a match has begun.
// Prints how long after the call of the program each phase of the start was over, and how much memory the game used
// then. Each number is the median of all starts. Fails if the game ends before the match. `measure_start 1` starts the
// game once.

#include "home/PlayButtonDoors.h"
#include "platform/device/DesktopDevice.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Scenes.h"
#include "platform/objects/World.h"
#include "platform/sound/Audio.h"
#include "platform/sound/SoundOutput.h"
#include "platform/text/Guid.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Touch.h"
#include "platform/window/Window.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

constexpr int Runs = 7;
constexpr const char* LastPhase = "in the match";

// Returns a time in microseconds. All processes share this clock.
int64_t Now()
{
    return std::chrono::duration_cast<std::chrono::microseconds>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Returns how much memory this process uses. `kind` is "VmRSS" for all memory of the process, or "RssAnon" for the part
// that wasn't loaded from files.
double Megabytes(std::string_view kind)
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with(kind)) return std::atof(line.c_str() + kind.size() + 1) / 1024;
    return 0;
}

// Taps through the start as a player would, and reports the end of each phase.
class StartPlayer : public Component {
public:
    static inline int64_t start = 0; // when the program was called, in microseconds
    static inline std::FILE* report = nullptr;

    // Writes a line for `Measure`: the phase that is over, the milliseconds since the start, and the memory in
    // megabytes.
    static void Report(const char* phase)
    {
        std::fprintf(report, "%s\t%.1f\t%.1f\t%.1f\n", phase, static_cast<double>(Now() - start) / 1000,
                     Megabytes("VmRSS"), Megabytes("RssAnon"));
    }

private:
    void OnUpdate() override
    {
        Screen::GetGpu()->Finish();  // a visible window would wait for the picture, too
        if (m_frames++ == 0) return; // the first frame isn't drawn yet
        if (m_frames == 2) Report("first picture");
        if (m_phase == Splash && Scenes::GetCurrent() == "Main") {
            m_phase = Menu;
            Report("menu loaded");
        } else if (m_phase == Menu && CanTapSettings()) {
            m_phase = Ready;
            Report("menu takes touches");
        } else if (m_phase == Ready && Scenes::FindComponent<PlayButtonDoors>()->IsInteractable()) {
            m_phase = Search;
            Report("play button open");
            Touch::Tap(0, -44); // the play button
        } else if (m_phase == Search && Scenes::GetCurrent() == "Board") {
            m_phase = Match;
            m_frames = 10; // counts anew, but from above 2, which is the first picture
            Report("match loaded");
        } else if (m_phase == Match && m_frames == 360) { // the match has run for some seconds
            Report(LastPhase);
            World::Current().RequestQuit();
        }
    }
    static bool CanTapSettings()
    {
        const auto items = Scenes::FindComponents<ClickableItem>();
        const auto button =
            std::ranges::find(items, "settings", [](const ClickableItem* item) { return item->GetObject().GetName(); });
        if (button == items.end()) return false;
        const Camera* camera = Camera::ForLayer((*button)->GetObject().GetLayer());
        return camera && Touch::FindItem(camera->WorldToScreen((*button)->GetTransform().GetPosition())) == *button;
    }

    enum { Splash, Menu, Ready, Search, Match } m_phase = Splash;
    int m_frames = 0;
    PUBLISH(StartPlayer, Component)
};
REGISTER_COMPONENT(StartPlayer)

// Runs the game as src/main.cpp does.
void Play(const std::string& folder)
{
    StartPlayer::Report("program loaded");
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    World world({.dataFolder = folder, .inRealTime = true});
    Window window("Tarnwick");
    Device::Use(std::make_shared<DesktopDevice>(DesktopDevice::Options{.playsWithoutNetwork = true}));
    Audio::SetOutput(SoundOutput::Open());
    StartPlayer::Report("window open");
    Scenes::Load("Splash");
    world.Step(0);
    SceneObject& object = SceneObject::Create("watcher");
    object.KeepAcrossScenes();
    object.AddComponent<StartPlayer>();
    StartPlayer::Report("splash loaded");
    window.Run(world);
    world.Quit();
    Audio::SetOutput(nullptr);
}

// Makes a player who has accepted the terms, but hasn't played yet.
void MakePlayer(const std::string& folder)
{
    World world({.dataFolder = folder});
    Scenes::Load("Splash");
    world.Run(1.5);
    Touch::Tap(0, -240); // accepts the terms
    world.RunUntil([] { return Scenes::GetCurrent() == "Main"; }, 20);
    world.Run(5);
}

struct Row {
    std::string phase;
    std::vector<double> values[3]; // milliseconds, megabytes, megabytes without files
};

// Starts the game in a new process, in which nothing is loaded yet, and adds what it reports to the rows.
void Measure(const std::string& folder, std::vector<Row>& rows)
{
    std::array<int, 2> channel{};
    if (pipe(channel.data()) != 0) throw std::runtime_error("no pipe can be opened");
    const std::string start = std::to_string(Now());
    const std::string output = std::to_string(channel[1]);
    const pid_t child = fork();
    if (child == 0) {
        if (!std::freopen("/dev/null", "w", stdout)) std::exit(EXIT_FAILURE);
        execl("/proc/self/exe", "measure_start", folder.c_str(), start.c_str(), output.c_str(), nullptr);
        std::exit(EXIT_FAILURE);
    }
    close(channel[1]);
    std::FILE* report = fdopen(channel[0], "r");
    char phase[100] = "";
    double values[3];
    for (size_t i = 0; std::fscanf(report, "%99[^\t]\t%lf\t%lf\t%lf\n", phase, values, values + 1, values + 2) == 4;
         ++i) {
        if (i == rows.size()) rows.push_back({phase, {}});
        for (int k = 0; k < 3; ++k)
            rows[i].values[k].push_back(values[k]);
    }
    std::fclose(report);
    int status = 0;
    waitpid(child, &status, 0);
    if (status != 0 || std::string_view(phase) != LastPhase)
        throw std::runtime_error("the game has ended before the match began, after the phase \"" + std::string(phase) +
                                 "\"");
}

double Median(std::vector<double> values)
{
    std::ranges::nth_element(values, values.begin() + static_cast<ptrdiff_t>(values.size() / 2));
    return values[values.size() / 2];
}

} // namespace

int main(int count, char** arguments)
{
    if (count == 4) { // called by `Measure`, with the folder, the time of the start, and where to write the report
        StartPlayer::start = std::atoll(arguments[2]);
        StartPlayer::report = fdopen(std::atoi(arguments[3]), "w");
        Play(arguments[1]);
        std::fclose(StartPlayer::report);
        return EXIT_SUCCESS;
    }
    const int runs = count == 1 ? Runs : std::atoi(arguments[1]);
    if (runs < 1) {
        std::fprintf(stderr, "usage: measure_start [RUNS]\n");
        return EXIT_FAILURE;
    }
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    MakePlayer(folder);
    std::vector<Row> rows;
    for (int run = 0; run < runs; ++run)
        Measure(folder, rows);
    std::filesystem::remove_all(folder);

    std::printf("\n%-26s %8s %12s %12s\n", "end of phase", "ms", "memory, MB", "own, MB");
    for (const Row& row : rows)
        std::printf("%-26s %8.0f %12.0f %12.0f\n", row.phase.c_str(), Median(row.values[0]), Median(row.values[1]),
                    Median(row.values[2]));
}
