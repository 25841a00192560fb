#pragma once

#include <array>
#include <cstddef>

// The last positions of a finger on one axis, from which its speed is known when it is lifted.
class TouchTrail {
public:
    void Clear() { m_count = 0; }
    void Add(float position);
    // In units a second, over the last quarter of a second at most; 0 for a finger that lay still.
    float GetSpeed() const;

private:
    struct Sample {
        float position;
        double time;
    };
    std::array<Sample, 8> m_samples{};
    size_t m_newest = 0;
    size_t m_count = 0;
};
