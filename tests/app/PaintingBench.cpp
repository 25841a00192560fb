#include "menus/TabBar.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "platform/window/Window.h"
#include "services/boosters/BoosterLoader.h"
#include "services/player/TarnwickUser.h"
#include "tests/support/MenuOfTest.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>
#include <ctime>

namespace {

struct Place {
    const char* name;
    int page; // of the menus, or -1: a match
    bool scrolls;
    double most; // as part of what it takes to paint all; 0: whatever it takes
};
constexpr Place Places[] = {{"shop", 0, false, 0},           {"cards", 1, false, 0},         {"home", 2, false, 0},
                            {"friends", 3, false, 0.05},     {"cups", 4, false, 0.05},       {"match", -1, false, 0},
                            {"cards scroll", 1, true, 1.05}, {"shop scrolls", 0, true, 1.05}};

} // namespace

// The window, which paints what has changed, beside a picture that is painted wholly in the same frames. Processor time
// of all threads.
static void PaintedFrame(benchmark::State& state)
{
    const Place& place = Places[state.range(0)];
    state.SetLabel(place.name);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    auto& cards = UserMethods::Player()->inventory.emplace();
    for (const auto& card : BoosterLoader::Instance()->GetAllBoosters())
        cards.push_back({"b_" + card->boosterInternalName, 1});
    menu.OpenQuietMenus();
    Window window("bench");
    const int width = static_cast<int>(Screen::GetSize().x), height = static_cast<int>(Screen::GetSize().y);
    if (place.page >= 0)
        TabBar::Instance()->ChangeTab(place.page);
    else
        Scenes::Load("Board");
    menu.world.Run(8);

    Gpu& gpu = *Screen::GetGpu();
    Texture picture(width, height);
    double changed = 0, whole = 0, way = 0;
    int frames = 0;
    const auto measure = [&gpu](const std::function<void()>& draw) {
        const std::clock_t start = std::clock();
        draw();
        gpu.Finish();
        return static_cast<double>(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
    };
    if (place.scrolls) Touch::Press(0, 100);
    const auto frame = [&] {
        if (place.scrolls) Touch::Move(0, 100 + 350 * std::sin(++way / 20));
        menu.world.Step(1.0 / 60);
        const auto paintAll = [&] { whole += measure([&] { gpu.DrawScreen(picture); }); };
        const bool isAllFirst = ++frames % 2 == 0; // the second one finds everything in the caches
        if (isAllFirst) paintAll();
        changed += measure([&] { gpu.DrawWindow(width, height); });
        if (!isAllFirst) paintAll();
    };
    for (int i = 0; i < 130; ++i) // up and down once: all art and shaders have come, and the GPU has tidied up
        frame();
    changed = whole = 0;
    frames = 0;
    for (auto _ : state)
        frame();
    if (place.scrolls) Touch::Release();
    state.counters["ms"] = changed / frames;
    state.counters["ms, all painted"] = whole / frames;
    state.counters["part"] = changed / whole;
    if (place.most > 0 && changed > place.most * whole)
        state.SkipWithError(("it takes " + std::to_string(changed / whole) + " of the time to paint all").c_str());
}
BENCHMARK(PaintedFrame)->DenseRange(0, std::size(Places) - 1)->Iterations(120)->Unit(benchmark::kMillisecond);
