#pragma once

#include "platform/objects/Math.h"

#include <cstdint>
#include <iterator>

// The current world's seeded generator: the same numbers on every device from the same seed, which boosters rely on.
class Random {
public:
    // For code that only tries out what a seed would bring: afterwards the numbers go on as if none had been drawn.
    class StateGuard {
    public:
        StateGuard();
        ~StateGuard();
        StateGuard(const StateGuard&) = delete;
        StateGuard& operator=(const StateGuard&) = delete;

    private:
        uint64_t m_state;
    };

    static void Seed(int32_t seed);
    // In [from, to); `from` if the range is empty.
    static int32_t Range(int32_t from, int32_t to);
    static float Range(float from, float to) { return from + (to - from) * Fraction(); }
    // 0 … 1
    static float Fraction();
    static Vector3 InUnitSphere();
    // One of a list, which mustn't be empty.
    template <class List>
    static auto& Pick(List& list)
    {
        return *std::next(std::begin(list), Range(0, static_cast<int32_t>(std::size(list))));
    }
};
