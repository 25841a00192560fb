/*
 * Advances a damped spring by one time step, with a cheap fraction in place of the exponential.
 */
#include "platform/motion/SmoothDamp.h"

float SmoothDamp(float value, float target, float& velocity, float smoothTime, float seconds)
{
    const float omega = 2 / smoothTime; // the spring's angular frequency
    const float x = omega * seconds;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x); // close to exp(-x)
    const float offset = value - target;
    const float drift = (velocity + omega * offset) * seconds;
    velocity = (velocity - omega * drift) * decay;
    const float result = target + (offset + drift) * decay;
    const bool hasPassed = offset < 0 ? result > target : result < target;
    if (!hasPassed) return result;
    // The caller keeps this velocity: left as it is, it could carry the value beyond the target in
    // the next frame.
    velocity = 0;
    return target;
}
