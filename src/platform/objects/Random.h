#pragma once

#include "platform/objects/Math.h"

#include <cstdint>

// The current world's seeded generator: the same numbers on every device from the same seed, which boosters rely on.
class Random {
public:
    static void Seed(int32_t seed);
    // In [from, to); `from` if the range is empty.
    static int32_t Range(int32_t from, int32_t to);
    static float Range(float from, float to) { return from + (to - from) * Fraction(); }
    // 0 … 1
    static float Fraction();
    static Vector3 InUnitSphere();
};
