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

constexpr int Match = -1; // in place of a page

struct Case {
    const char* name;
    int page; // the index of a page of the menus, or `Match`
    bool isScrolling = false;
    double maxShare = 0; // of the time that it takes to paint the whole screen; 0: no limit
};
constexpr Case Cases[] = {{.name = "shop", .page = 0},
                          {.name = "cards", .page = 1},
                          {.name = "home", .page = 2},
                          {.name = "friends", .page = 3, .maxShare = 0.05},
                          {.name = "tournaments", .page = 4, .maxShare = 0.05},
                          {.name = "match", .page = Match},
                          {.name = "cards, scrolling", .page = 1, .isScrolling = true, .maxShare = 1.05},
                          {.name = "shop, scrolling", .page = 0, .isScrolling = true, .maxShare = 1.05}};

} // namespace

// Compares two times in the same frames: to paint the window, where only what has changed is painted, and to paint the
// whole screen into a picture. The times are the processor's, for all threads together.
static void PaintedFrame(benchmark::State& state)
{
    const Case& screen = Cases[state.range(0)];
    state.SetLabel(screen.name);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    MenuOfTest menu;
    UserMethods::PlayerState().TutorialPlayed = true;
    // The player owns every card, so that the page of the cards is full.
    auto& cards = UserMethods::Player()->inventory.emplace();
    for (const auto& card : BoosterLoader::Instance()->GetAllBoosters())
        cards.push_back({"b_" + card->boosterInternalName, 1});
    menu.OpenMenusWithoutPopups();
    Window window("bench");
    const int width = static_cast<int>(Screen::GetSize().x), height = static_cast<int>(Screen::GetSize().y);
    if (screen.page == Match)
        Scenes::Load("Board");
    else
        TabBar::Instance()->ChangeTab(screen.page);
    menu.world.Run(8);

    Gpu& gpu = *Screen::GetGpu();
    Texture picture(width, height);
    double changesTime = 0, wholeTime = 0, scrollPhase = 0; // times in milliseconds
    int frames = 0;
    const auto measure = [&gpu](const std::function<void()>& draw) {
        const std::clock_t start = std::clock();
        draw();
        gpu.Finish();
        return static_cast<double>(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
    };
    if (screen.isScrolling) Touch::Press(0, 100);
    const auto frame = [&] {
        if (screen.isScrolling) Touch::Move(0, 100 + 350 * std::sin(++scrollPhase / 20));
        menu.world.Step(1.0 / 60);
        const auto paintWhole = [&] { wholeTime += measure([&] { gpu.DrawScreen(picture); }); };
        // Whatever is painted second finds its data in the caches. So each of the two comes first in every other frame.
        const bool isWholeFirst = ++frames % 2 == 0;
        if (isWholeFirst) paintWhole();
        changesTime += measure([&] { gpu.DrawWindow(width, height); });
        if (!isWholeFirst) paintWhole();
    };
    for (int i = 0; i < 130; ++i) // scrolls up and down once, which loads all art and shaders
        frame();
    changesTime = wholeTime = 0;
    frames = 0;
    for (auto _ : state)
        frame();
    if (screen.isScrolling) Touch::Release();
    const double share = changesTime / wholeTime;
    state.counters["ms"] = changesTime / frames;
    state.counters["ms, whole screen"] = wholeTime / frames;
    state.counters["share"] = share;
    if (screen.maxShare > 0 && share > screen.maxShare)
        state.SkipWithError(("painting the changes takes " + std::to_string(share) +
                             " of the time for the whole screen, more than " + std::to_string(screen.maxShare))
                                .c_str());
}
BENCHMARK(PaintedFrame)->DenseRange(0, std::size(Cases) - 1)->Iterations(120)->Unit(benchmark::kMillisecond);
