#pragma once

#include <benchmark/benchmark.h>

#include <cstddef>

// How often the program of the benchmarks has asked for memory; FrameBench.cpp counts.
extern size_t Allocations;

// Times a frame that asks for no memory; the benchmark fails if one of the first so many does.
template <class Frame>
void MeasureFrames(benchmark::State& state, int checked, Frame&& frame)
{
    const size_t before = Allocations;
    for (int i = 0; i < checked; ++i)
        frame();
    const size_t allocations = Allocations - before;
    for (auto _ : state)
        frame();
    state.counters["allocations"] = static_cast<double>(allocations);
    if (allocations > 0) state.SkipWithError("a frame allocates memory");
}
