#pragma once

#include <cmath>

// True if the values are so close that the difference can't be seen on the screen.
inline bool Approximately(float a, float b) { return std::abs(a - b) < 1e-5f; }
