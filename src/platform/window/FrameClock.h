#pragma once

#include <cmath>

// Decides how much time passes for the game in each frame. A frame that begins about on time counts as exactly one
// interval, so that motion is even. All frames together still take the real time, even after a long halt.
class FrameClock {
public:
    explicit FrameClock(double now) : m_shown(now) {}

    // Begins a frame and returns how many seconds it takes; `interval` is the usual time between two frames.
    double Begin(double now, double interval)
    {
        const double passed = now - m_shown;
        const double seconds = std::abs(passed - interval) < interval / 2 ? interval : std::fmax(passed, 0);
        m_shown += seconds;
        return seconds;
    }
    double NextFrame(double interval) const { return m_shown + interval; } // when it is due

private:
    double m_shown; // the real time up to which the game has been advanced
};
