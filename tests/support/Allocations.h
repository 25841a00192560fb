#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>

// How often the benchmark program has allocated memory so far. The `new` in FrameBench.cpp counts for all benchmarks.
extern size_t Allocations;

// Measures how long a frame takes. Before that, runs `checkedFrames` frames, and the benchmark fails if one of them
// allocates memory.
template <class Frame>
void CheckAllocationsAndMeasure(benchmark::State& state, int checkedFrames, Frame&& frame)
{
    const size_t before = Allocations;
    for (int i = 0; i < checkedFrames; ++i)
        frame();
    const size_t allocations = Allocations - before;
    for (auto _ : state)
        frame();
    state.counters["allocations"] = static_cast<double>(allocations);
    if (allocations > 0) state.SkipWithError("a frame allocates memory");
}
