#include "platform/motion/Ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

float InBack(float t, float overshoot) { return t * t * ((overshoot + 1) * t - overshoot); }

float OutElastic(float t, float duration, Elastic elastic)
{
    const float amplitude = std::max(elastic.amplitude, 1.0f);
    const float period = elastic.period > 0 ? elastic.period : duration * 0.3f;
    const float shift = std::asin(1 / amplitude); // lets the ease start at 0, whatever the amplitude
    return 1 + amplitude * std::exp2(-10 * t) * std::sin(t * duration / period * 2 * Pi - shift);
}

// Four bounces, each a parabola.
float OutBounce(float t)
{
    constexpr float Steepness = 7.5625f;
    constexpr float Width = 2.75f;
    if (t < 1 / Width) return Steepness * t * t;
    if (t < 2 / Width) return Steepness * (t - 1.5f / Width) * (t - 1.5f / Width) + 0.75f;
    if (t < 2.5f / Width) return Steepness * (t - 2.25f / Width) * (t - 2.25f / Width) + 0.9375f;
    return Steepness * (t - 2.625f / Width) * (t - 2.625f / Width) + 0.984375f;
}

enum class Side { In, Out, InOut };

// Each family of eases is written down as its `In` function. The other two are made from that by mirroring it.
template <class In>
float FromIn(Side side, float t, In in)
{
    if (side == Side::In) return in(t);
    if (side == Side::Out) return 1 - in(1 - t);
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

} // namespace

float EaseAt(Ease ease, float t, float duration, Elastic elastic)
{
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;

    // From `InQuad` on, the enumerators come in groups of three: In, Out, InOut.
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InQuad);
    const Side side = static_cast<Side>(index % 3);
    switch (static_cast<Ease>(static_cast<int>(ease) - index % 3)) { // the `In` of the group
    case Ease::InQuad:
        return FromIn(side, t, [](float t) { return t * t; });
    case Ease::InCubic:
        return FromIn(side, t, [](float t) { return t * t * t; });
    case Ease::InQuint:
        return FromIn(side, t, [](float t) { return t * t * t * t * t; });
    case Ease::InExpo:
        return FromIn(side, t, [](float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); });
    case Ease::InSine:
        return FromIn(side, t, [](float t) { return 1 - std::cos(t * Pi / 2); });
    case Ease::InBack: {
        // Swings back by a tenth of the way. In `InOutBack`, each half has only half of the way for that.
        const float overshoot = side == Side::InOut ? 1.70158f * 1.525f : 1.70158f;
        return FromIn(side, t, [=](float t) { return InBack(t, overshoot); });
    }
    case Ease::InElastic:
        return FromIn(side, t, [=](float t) { return 1 - OutElastic(1 - t, duration, elastic); });
    default: // `InBounce`
        return FromIn(side, t, [](float t) { return 1 - OutBounce(1 - t); });
    }
}
