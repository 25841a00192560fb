#pragma once

// One frame of a critically damped spring: where a value is `seconds` later on its way to the target, which it reaches
// in about `smoothTime` and never passes. `velocity` is kept by the caller from frame to frame.
float SmoothDamp(float value, float target, float& velocity, float smoothTime, float seconds);
