#include "tests/support/MatchClient.h"

#include <benchmark/benchmark.h>

// Ten turns against a bot that answers at once, in frames of a twentieth of a second.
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
