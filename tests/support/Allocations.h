#pragma once

#include <cstddef>

// How often the program of the benchmarks has asked for memory; FrameBench.cpp counts.
extern size_t Allocations;
