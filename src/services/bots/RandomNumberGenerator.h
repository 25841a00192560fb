#pragma once

// Draws around a mean value, from the world's generator.
class RandomNumberGenerator {
public:
    static float Normal(float location, float scale) { return Gauss() * scale + location; }
    static float Gauss();
};
