#pragma once

#include <cmath>

// How much time each frame takes. Frames that come about on time count as exactly one interval, so that motion is even;
// the clock never runs away from the real one, and a long halt is caught up in one frame.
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
    double NextFrame(double interval) const { return m_shown + interval; }

private:
    double m_shown; // the real time up to which the game has come
};
