#include "platform/drawing/Camera.h"
#include "platform/drawing/Gpu.h"
#include "platform/drawing/Screen.h"
#include "tests/support/MatchClient.h"

#include <benchmark/benchmark.h>

// What a frame of a match costs that is under way, with the pictures that a machine without a GPU draws.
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
        for (auto _ : state)
            draw();
    });
}
BENCHMARK(FrameOfMatch)->Unit(benchmark::kMillisecond);
