#pragma once

// Moves a value towards a target like a damped spring: in about `smoothTime` seconds, without ever passing the target.
// Returns the value after the next `seconds`. The caller keeps `velocity` from frame to frame, at first 0.
float SmoothDamp(float value, float target, float& velocity, float smoothTime, float seconds);
