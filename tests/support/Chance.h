#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <random>

// Random numbers for tests, independent of those that the game draws.
class Chance {
public:
    explicit Chance(uint32_t seed) : m_source(seed) {}
    // Returns 0 to `count` - 1.
    int Below(size_t count) { return static_cast<int>(m_source() % std::max<size_t>(count, 1)); }
    double Between(double from, double to)
    {
        return from + (to - from) * m_source() / static_cast<double>(std::mt19937::max());
    }
    bool Happens(double probability) { return Between(0, 1) < probability; }

private:
    std::mt19937 m_source;
};

// How many random runs a test makes, each with another seed: 1, or what the environment variable TARNWICK_TEST_WALKS
// says (100 take long, and find more).
inline int CountRandomRuns()
{
    const char* wanted = std::getenv("TARNWICK_TEST_WALKS");
    return wanted ? std::atoi(wanted) : 1;
}
