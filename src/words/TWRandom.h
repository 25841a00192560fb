#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>

// The random numbers of a match. Both devices start with the seed from the match's state, and so get the same numbers.
class TWRandom {
public:
    explicit TWRandom(int64_t seed) : _lastSeed(seed) {}

    // Returns a number from 0 to 4294967295.
    int64_t Next()
    {
        // Unsigned, since a large seed would overflow. Only its lower 32 bits count.
        _lastSeed = static_cast<int64_t>((A * static_cast<uint64_t>(_lastSeed) + C) & M);
        return _lastSeed;
    }

    // Returns a fraction from 0 to 1, both included.
    double NextSample() { return static_cast<double>(Next()) * S; }

    // Returns a number from 0 to maxValue - 1.
    int32_t NextInt(int32_t maxValue)
    {
        if (maxValue <= 0)
            throw std::out_of_range("maxValue has to be greater than 0, got " + std::to_string(maxValue));
        return static_cast<int32_t>(Next() % maxValue);
    }

    template <class List>
    void Shuffle(List& list)
    {
        // Swaps the last of the first `n` elements with any of them, for ever smaller `n`.
        for (auto n = static_cast<int32_t>(list.size()); n > 1;) {
            const int32_t k = NextInt(n--);
            using std::swap;
            swap(list[k], list[n]);
        }
    }

private:
    // The factor, summand and mask of a linear congruential generator, and the scale from its numbers to fractions.
    static constexpr uint64_t A = 1664525;
    static constexpr uint64_t C = 1013904223;
    static constexpr uint64_t M = 0xFFFFFFFF;
    static constexpr double S = 1.0 / 4294967295.0;

    int64_t _lastSeed;
};
