#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

#include <cmath>

// Each time the page is shown, it sets up all of its cards anew.
static void CardsPageOpens(benchmark::State& state)
{
    CollectorOfTest menu; // opens the menus of a player with several cards
    SceneObject& page = MenuOfTest::Find("menu/pages/cards");
    for (auto _ : state) {
        page.SetActive(true);
        menu.world.Step(1.0 / 60);
        page.SetActive(false);
    }
}
BENCHMARK(CardsPageOpens)->Unit(benchmark::kMillisecond)->Iterations(20);

// Drags the page with all cards up and down, which should allocate no memory.
static void CardsPageScrolls(benchmark::State& state)
{
    CollectorOfTest menu;
    menu.OpenPage(menu.CardsPage);
    MenuOfTest::Find("menu/top").SetActive(false);      // always animates its lights
    MenuOfTest::Find("friends_watch").SetActive(false); // sends requests from time to time
    const Camera& camera = *Camera::Main();
    DrawList list;
    Touch::Press(0, 200);
    float angle = 0; // in sixtieths of a radian: the finger moves up and down with its sine
    const auto frame = [&] {
        angle += 3;
        Touch::Move(0, 200 + 250 * std::sin(angle / 60));
        menu.world.Step(1.0 / 60);
        list.Collect(camera);
    };
    for (int i = 0; i < 400; ++i) // until every card has been drawn once
        frame();

    constexpr int FramesCheckedForAllocations = 300;
    CheckAllocationsAndMeasure(state, FramesCheckedForAllocations, frame);
    Touch::Release();
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}
BENCHMARK(CardsPageScrolls)->Unit(benchmark::kMicrosecond);
