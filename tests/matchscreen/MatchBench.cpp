#include "tests/support/MatchClient.h"

#include <benchmark/benchmark.h>

// Plays a match of ten turns against a bot, in steps of a twentieth of a second.
static void WholeMatch(benchmark::State& state)
{
    MatchClient player("ann");
    for (auto _ : state) {
        player.EnterMatch();
        while (!player.isOver)
            player.Step(1.0 / 20);
        player.isOver = false;
    }
}
BENCHMARK(WholeMatch)->Unit(benchmark::kMillisecond);
