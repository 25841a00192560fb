#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "tests/support/MatchClient.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

// How many screens full of pixels the triangles paint; a little more than that if they stand askew.
double CountScreens(const DrawList& list, const Rect& view)
{
    double size = 0;
    for (size_t i = 0; i < list.Indices().size(); i += 3) {
        Bounds place(list.Vertices()[list.Indices()[i]].position, list.Vertices()[list.Indices()[i]].position);
        for (const size_t corner : {i + 1, i + 2})
            place.Include(list.Vertices()[list.Indices()[corner]].position);
        const float width = std::min(place.max.x, view.right) - std::max(place.min.x, view.left);
        const float height = std::min(place.max.y, view.top) - std::max(place.min.y, view.bottom);
        size += std::max(width, 0.0f) * std::max(height, 0.0f) / 2;
    }
    return size / (view.Width() * view.Height());
}

} // namespace

// A frame of a match that is under way, on a machine without a GPU.
static void FrameOfMatch(benchmark::State& state)
{
    MatchClient player("ann");
    player.EnterMatch();
    for (int i = 0; i < 1200 && player.turns.size() < 7; ++i)
        player.Step(1.0 / 20);
    for (int i = 0; i < 60; ++i)
        player.Step(1.0 / 20);
    player.Do([&] {
        Screen::DrawOffscreen();
        Texture picture(750, 1334);
        const auto draw = [&] {
            Screen::GetGpu()->DrawScreen(picture);
            Screen::GetGpu()->Finish();
        };
        draw();
        const std::clock_t start = std::clock(); // counts all threads
        for (auto _ : state)
            draw();
        state.counters["processor, ms"] = 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC /
                                          static_cast<double>(state.iterations());

        const Camera& camera = *Camera::Main();
        DrawList list;
        list.Collect(camera);
        state.counters["screens drawn"] = CountScreens(list, camera.GetExtents());
        list.DropHidden(camera.GetProjectionMatrix() * camera.GetViewMatrix(), Screen::GetSize());
        state.counters["screens painted"] = CountScreens(list, camera.GetExtents());
    });
}
BENCHMARK(FrameOfMatch)->Unit(benchmark::kMillisecond);
