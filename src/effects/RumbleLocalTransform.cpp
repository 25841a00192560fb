/*
 * Shakes an object by writing its local position in every frame of a sequence. Single and looping
 * shakes share that sequence, and starting either one stops the other. A flag that outlives the
 * single shake decides whether looping goes on afterwards.
 */
#include "effects/RumbleLocalTransform.h"

#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "platform/objects/Transform.h"

#include <cmath>

REGISTER_COMPONENT(RumbleLocalTransform)

namespace {

// `StartRumble` repeats a short shaking with these values.
constexpr float LoopSeconds = 0.5f;
constexpr float LoopAmplitude = 4;  // units
constexpr float LoopFrequency = 30; // radians a second

} // namespace

void RumbleLocalTransform::DoRumble(float duration)
{
    // Two sequences at once would both write the local position.
    StopAllSequences();
    StartSequence(Rumble(duration, m_defaultAmplitude, m_defaultFrequencyMultiplier));
}

void RumbleLocalTransform::StartRumble()
{
    m_looping = true;
    DoLoopRumble(LoopSeconds);
}

void RumbleLocalTransform::DoLoopRumble(float duration)
{
    StopAllSequences();
    StartSequence(Rumble(duration, LoopAmplitude, LoopFrequency));
}

void RumbleLocalTransform::StopRumble()
{
    StopAllSequences();
    m_looping = false;
    // The stopped sequence no longer gets to its own reset, so the object would stay where the
    // last frame put it.
    GetTransform().SetLocalPosition({0, 0, 0});
}

Sequence RumbleLocalTransform::Rumble(float duration, float amplitude, float frequency)
{
    const float offset = Random::Range(0.0f, 1.0f); // so that neighbours don't shake alike
    // With a duration of 0 the loop is skipped, so `time / duration` never divides by zero.
    for (float time = 0; time < duration; time += Time::Delta()) {
        const float strength = amplitude * m_amplitudeMultiplierCurve.At(time / duration);
        const float angle = (time + offset) * frequency;
        // Without the factor 1.4, the object would run in a circle.
        GetTransform().SetLocalPosition({std::sin(angle) * strength, std::cos(angle * 1.4f) * strength, 0});
        co_await NextFrame();
    }
    GetTransform().SetLocalPosition({0, 0, 0});
    // Also resumes the looping that a `DoRumble` interrupted, as that leaves the flag set.
    if (m_looping) DoLoopRumble(LoopSeconds);
}
