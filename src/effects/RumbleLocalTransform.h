#pragma once

#include "platform/motion/Curve.h"
#include "platform/objects/Component.h"

// Shakes its object around the origin of its parent.
class RumbleLocalTransform : public Component {
public:
    // Shakes once for `duration` seconds. If `StartRumble` was called before, that shaking continues afterwards.
    void DoRumble(float duration);
    // Shakes until `StopRumble`.
    void StartRumble();
    void StopRumble();

private:
    // One round of the shaking that `StartRumble` begins. The next follows at its end.
    void DoLoopRumble(float duration);
    Sequence Rumble(float duration, float amplitude, float frequency);

    float m_defaultAmplitude = 6;            // units
    float m_defaultFrequencyMultiplier = 40; // radians a second
    // The strength over the time of one shaking, both 0 … 1.
    Curve m_amplitudeMultiplierCurve{{{0, 1}, {1, 0}}};
    bool m_looping = false;
    PUBLISH(RumbleLocalTransform, Component, m_defaultAmplitude, m_defaultFrequencyMultiplier,
            m_amplitudeMultiplierCurve)
};
