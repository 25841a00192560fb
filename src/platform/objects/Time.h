#pragma once

#include <cstdint>

// The clocks of the current world. They move only in `World::Step`, so a test that steps by hand gets the same result
// every time; the game's main loop steps by the time that has really passed.
class Time {
public:
    // Seconds of the game's clock, which begins at 0.
    static double Now();
    static float Delta(); // the length of this frame
    static double SinceSceneLoad();
    static int64_t FrameCount();

    // `Now` in milliseconds.
    static int64_t Milliseconds();
    // The wall clock, in milliseconds since 1970.
    static int64_t UtcNow();
    // Sets the wall clock, as a player may do in the device's settings. Only for worlds that are stepped by hand, which
    // always begin on the same day: the game on screen follows the machine's clock.
    static void SetUtcNow(int64_t milliseconds);
    // How many milliseconds local time is ahead of UTC.
    static int64_t LocalOffset();

    static int GetTargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond); // 15, 30 or 60
};
