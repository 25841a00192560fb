#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "tests/collection/CollectorOfTest.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

#include <cmath>

// All cards are set up anew each time the page is shown.
static void CardsPageOpens(benchmark::State& state)
{
    CollectorOfTest menu;
    SceneObject& page = MenuOfTest::Find("menu/pages/cards");
    for (auto _ : state) {
        page.SetActive(true);
        menu.world.Step(1.0 / 60);
        page.SetActive(false);
    }
}
BENCHMARK(CardsPageOpens)->Unit(benchmark::kMillisecond)->Iterations(20);

// A finger drags the page with all cards up and down. It allocates nothing.
static void CardsPageScrolls(benchmark::State& state)
{
    CollectorOfTest menu;
    menu.OpenPage(1);
    MenuOfTest::Find("menu/top").SetActive(false);      // its lights run on
    MenuOfTest::Find("friends_watch").SetActive(false); // asks the backend now and then
    const Camera& camera = *Camera::Main();
    DrawList list;
    Touch::Press(0, 200);
    float way = 0;
    const auto frame = [&] {
        way += 3;
        Touch::Move(0, 200 + 250 * std::sin(way / 60));
        menu.world.Step(1.0 / 60);
        list.Collect(camera);
    };
    for (int i = 0; i < 400; ++i) // every card has been in sight
        frame();

    MeasureFrames(state, 300, frame);
    Touch::Release();
    state.counters["draw calls"] = static_cast<double>(list.Calls().size());
}
BENCHMARK(CardsPageScrolls)->Unit(benchmark::kMicrosecond);
