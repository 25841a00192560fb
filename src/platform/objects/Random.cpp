/*
 * Each number drawn advances one generator per world, so the order of calls decides what a caller
 * gets. A StateGuard copies the state when it is made and writes it back when it ends.
 */
#include "platform/objects/Random.h"

#include "platform/objects/WorldValue.h"

#include <cstdint>

namespace {

// PCG-XSH-RR: small, evenly distributed, and the same on every platform, unlike the standard library's distributions.
struct Generator {
    uint64_t state = 0;

    Generator() { Seed(World::Current().Options().randomSeed); }

    void Seed(uint32_t seed)
    {
        state = 0;
        Next();
        state += seed;
        Next();
    }

    uint32_t Next()
    {
        const uint64_t old = state;
        state = old * 6364136223846793005u + 1442695040888963407u;
        const auto mixed = static_cast<uint32_t>(((old >> 18) ^ old) >> 27);
        const auto rotation = static_cast<uint32_t>(old >> 59);
        // The mask turns a left shift by 32, which is undefined for 32 bits, into 0 when the
        // rotation is 0.
        return (mixed >> rotation) | (mixed << ((32 - rotation) & 31));
    }
};

const WorldValue<Generator> s_generator;

} // namespace

Random::StateGuard::StateGuard() : m_state(s_generator->state) {}

Random::StateGuard::~StateGuard() { s_generator->state = m_state; }

void Random::Seed(int32_t seed) { s_generator->Seed(static_cast<uint32_t>(seed)); }

int32_t Random::Range(int32_t from, int32_t to)
{
    if (to <= from) return from;
    // Widths up to 2^32 - 1 need the 64 bits. With a width of 6, an output of 0x80000000 gives 3.
    const auto width = static_cast<uint64_t>(static_cast<int64_t>(to) - from);
    return static_cast<int32_t>(from + static_cast<int64_t>((s_generator->Next() * width) >> 32));
}

// Uses 24 bits: a float can't hold more of them exactly.
float Random::Fraction() { return static_cast<float>(s_generator->Next() >> 8) / static_cast<float>((1 << 24) - 1); }

Vector3 Random::InUnitSphere()
{
    for (;;) {
        const float x = Range(-1.0f, 1.0f);
        const float y = Range(-1.0f, 1.0f);
        const float z = Range(-1.0f, 1.0f);
        // Points outside the sphere are drawn again, so the number of draws varies.
        if (x * x + y * y + z * z <= 1) return {x, y, z};
    }
}
