#pragma once

// Normally distributed random numbers.
class RandomNumberGenerator {
public:
    // `location` is the mean of the numbers, `scale` their standard deviation.
    static float Normal(float location, float scale) { return Gauss() * scale + location; }
    static float Gauss(); // with the mean 0 and the standard deviation 1
};
