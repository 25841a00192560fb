#pragma once

#include <cmath>

// Near enough that a full-screen pass would change nothing.
inline bool Approximately(float a, float b) { return std::abs(a - b) < 1e-5f; }
