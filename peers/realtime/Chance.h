#pragma once

#include <cstdint>
#include <random>

// For what the servers leave to chance, unless they are told where to draw from.
inline uint32_t DrawFromMachine() { return std::random_device()(); }
