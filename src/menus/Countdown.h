#pragma once

#include <cstdint>
#include <string>

// How long something still lasts, as all screens tell it. The last number is rounded up, so that the time never reads 0
// before it has ended.
struct Countdown {
    std::string text;
    float refreshIn = 0; // seconds

    static Countdown Of(int64_t milliseconds);
};

// "5h 12min", without what is left of the minute.
std::string HoursAndMinutes(int64_t milliseconds);
// What is left of unlimited energy, to the second in its last hour.
std::string UnlimitedEnergyTime(int64_t milliseconds);
