#pragma once

#include <cstdint>
#include <random>

// The servers' random numbers, unless their options name another source.
inline uint32_t SystemRandom() { return std::random_device()(); }
