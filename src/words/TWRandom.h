#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>

// The match's own random numbers: both devices run it from a seed in the match's state and reach the same order.
class TWRandom {
public:
    explicit TWRandom(int64_t seed) : _lastSeed(seed) {}

    // The new state, 0 to 4294967295.
    int64_t Next()
    {
        // Unsigned, since a seed of any size may be given and only its low half counts.
        _lastSeed = static_cast<int64_t>((A * static_cast<uint64_t>(_lastSeed) + C) & M);
        return _lastSeed;
    }

    // A fraction from 0 to 1, both included.
    double NextSample() { return static_cast<double>(Next()) * S; }

    int32_t NextInt(int32_t maxValue)
    {
        if (maxValue <= 0)
            throw std::out_of_range("maxValue has to be greater than 0, got " + std::to_string(maxValue));
        return static_cast<int32_t>(Next() % maxValue);
    }

    template <class List>
    void Shuffle(List& list)
    {
        for (auto n = static_cast<int32_t>(list.size()); n > 1;) {
            const int32_t k = NextInt(n--);
            using std::swap;
            swap(list[k], list[n]);
        }
    }

private:
    static constexpr uint64_t A = 1664525;
    static constexpr uint64_t C = 1013904223;
    static constexpr uint64_t M = 0xFFFFFFFF;
    static constexpr double S = 1.0 / 4294967295.0;

    int64_t _lastSeed;
};
