#pragma once

#include <cstdint>
#include <string>

// The text that says how long something still lasts, the same on all screens. The time is rounded up, so that
// the text never says "0" before the end.
struct Countdown {
    std::string text;
    float refreshIn = 0; // seconds after which to ask for a new text

    static Countdown Of(int64_t millisecondsLeft);
};

// "5h 12min", rounded down.
std::string HoursAndMinutes(int64_t milliseconds);
// How long unlimited energy still lasts: in hours and minutes, or in minutes and seconds during its last hour.
std::string UnlimitedEnergyTime(int64_t milliseconds);
