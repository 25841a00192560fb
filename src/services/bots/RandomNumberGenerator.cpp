#include "services/bots/RandomNumberGenerator.h"

#include "platform/objects/Random.h"
#include "platform/objects/WorldValue.h"

#include <cmath>
#include <optional>
#include <utility>

namespace {

const WorldValue<std::optional<float>> s_spare; // `Gauss` finds two numbers at a time, and keeps one

} // namespace

// Draws a point within the unit circle, and makes a random number of each of its coordinates.
float RandomNumberGenerator::Gauss()
{
    if (const auto spare = std::exchange(*s_spare, {})) return *spare;
    float u = 0, v = 0, s = 0;
    do {
        u = Random::Range(-1.0f, 1.0f);
        v = Random::Range(-1.0f, 1.0f);
        s = u * u + v * v;
    } while (s <= 0 || s >= 1);
    const float factor = std::sqrt(-2 * std::log(s) / s);
    *s_spare = u * factor;
    return v * factor;
}
