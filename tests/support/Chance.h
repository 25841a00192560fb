#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <random>

// Draws for tests, apart from the game's own numbers.
class Chance {
public:
    explicit Chance(uint32_t seed) : m_source(seed) {}
    int Below(size_t count) { return static_cast<int>(m_source() % std::max<size_t>(count, 1)); }
    double Between(double from, double to) { return from + (to - from) * m_source() / 4294967295.0; }
    bool Happens(double probability) { return Between(0, 1) < probability; }

private:
    std::mt19937 m_source;
};

// How often a random walk is made, each time another one.
inline int CountWalks()
{
    const char* wanted = std::getenv("TARNWICK_TEST_WALKS"); // a long run: 100
    return wanted ? std::atoi(wanted) : 1;
}
