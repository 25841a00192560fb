#include "platform/log/Debug.h"
#include "platform/objects/World.h"
#include "tests/support/StateOfTest.h"

#include <benchmark/benchmark.h>

// Writing and reading a state together should take less than 50 microseconds.
static void WriteAndReadMatchState(benchmark::State& run)
{
    Debug::SetProduction(true); // without a line in the log for each state
    World world;
    const GameState state = FullState();
    GameState read;
    size_t size = 0;
    for (auto _ : run) {
        const std::vector<uint8_t> bytes = state.ToBytes();
        read.FromBytes(bytes);
        size = bytes.size();
    }
    run.counters["bytes"] = static_cast<double>(size);
    Debug::SetProduction(false);
}
BENCHMARK(WriteAndReadMatchState)->Unit(benchmark::kMicrosecond);
