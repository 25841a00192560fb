#pragma once

#include <cmath>

// Decides how much time passes for the game in each frame. A frame that begins nearly on time counts as exactly one
// interval, so that motion is even. The game doesn't drift from the real time: what one frame leaves out, a later frame
// adds, even after a long halt.
class FrameClock {
public:
    // All times are in seconds, and `now` is the real time.
    explicit FrameClock(double now) : m_advancedTo(now) {}

    // Begins a frame and returns how many seconds it takes; `interval` is the usual time between two frames.
    double Begin(double now, double interval)
    {
        const double passed = now - m_advancedTo;
        const double seconds = std::abs(passed - interval) < interval / 2 ? interval : std::fmax(passed, 0);
        m_advancedTo += seconds;
        return seconds;
    }
    double NextFrame(double interval) const { return m_advancedTo + interval; } // when the next frame is due

private:
    double m_advancedTo; // the real time up to which the game has been advanced
};
