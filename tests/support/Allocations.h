#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>

// How often the benchmark program has allocated memory so far. FrameBench.cpp counts it.
extern size_t Allocations;

// Measures a frame that mustn't allocate memory: the benchmark fails if one of the first `checkedFrames` frames does.
template <class Frame>
void MeasureFrames(benchmark::State& state, int checkedFrames, Frame&& frame)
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
