#pragma once

#include <cstddef>

// How often the program of the benchmarks has asked for memory; FrameBench.cpp counts.
extern size_t Allocations;

// How often these calls ask for memory.
template <class Function>
size_t CountAllocations(int calls, Function&& function)
{
    const size_t before = Allocations;
    for (int i = 0; i < calls; ++i)
        function();
    return Allocations - before;
}
