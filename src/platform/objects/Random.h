#pragma once

#include "platform/objects/Math.h"

#include <cstdint>
#include <iterator>

// The current world's random numbers. The same seed gives the same numbers on every device, which boosters rely on.
class Random {
public:
    // Restores the generator's state at the end of its scope: for code that only tries out what a seed gives.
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
    // From `from` up to `to` - 1; returns `from` if the range is empty.
    static int32_t Range(int32_t from, int32_t to);
    static float Range(float from, float to) { return from + (to - from) * Fraction(); }
    // From 0 to 1, both included.
    static float Fraction();
    // A point that is at most 1 away from the origin.
    static Vector3 InUnitSphere();
    // Returns a random element. The list mustn't be empty.
    template <class List>
    static auto& Pick(List& list)
    {
        return *std::next(std::begin(list), Range(0, static_cast<int32_t>(std::size(list))));
    }
};
