#include "platform/drawing/Camera.h"
#include "platform/drawing/DrawList.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "tests/support/MatchClient.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

// Returns how many times the triangles would fill the screen. Counts half of the box around each triangle, which is a
// little too much for rotated shapes.
double CountScreens(const DrawList& list, const Rect& view)
{
    double size = 0;
    for (size_t i = 0; i < list.Indices().size(); i += 3) {
        Bounds box(list.Vertices()[list.Indices()[i]].position, list.Vertices()[list.Indices()[i]].position);
        for (const size_t corner : {i + 1, i + 2})
            box.Include(list.Vertices()[list.Indices()[corner]].position);
        const float width = std::min(box.max.x, view.right) - std::max(box.min.x, view.left);
        const float height = std::min(box.max.y, view.top) - std::max(box.min.y, view.bottom);
        size += std::max(width, 0.0f) * std::max(height, 0.0f) / 2;
    }
    return size / (view.Width() * view.Height());
}

} // namespace

// Draws a frame in the middle of a match, without a GPU.
static void FrameOfMatch(benchmark::State& state)
{
    MatchClient player("ann");
    player.EnterMatch();
    for (int i = 0; i < 1200 && player.turns.size() < 7; ++i) // to the seventh turn
        player.Step(1.0 / 20);
    for (int i = 0; i < 60; ++i) // until the turn's animations have ended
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
        // Leaves out what lies behind other things.
        list.DropHidden(camera.GetProjectionMatrix() * camera.GetViewMatrix(), Screen::GetSize());
        state.counters["screens painted"] = CountScreens(list, camera.GetExtents());
    });
}
BENCHMARK(FrameOfMatch)->Unit(benchmark::kMillisecond);
