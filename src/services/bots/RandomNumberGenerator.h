#pragma once

// Normally distributed random numbers: `location` is their mean, `scale` their standard deviation.
class RandomNumberGenerator {
public:
    static float Normal(float location, float scale) { return Gauss() * scale + location; }
    static float Gauss();
};
