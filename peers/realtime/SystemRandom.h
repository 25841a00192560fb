#pragma once

#include <cstdint>
#include <random>

// Returns a random number of the operating system. The servers use this, unless their options name another source.
inline uint32_t SystemRandom() { return std::random_device()(); }
