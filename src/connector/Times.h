#pragma once

#include <cstdint>

// Units of time. The game counts Unix milliseconds, but the player's documents hold most dates in ticks.
namespace Times {

constexpr int64_t MillisecondsPerSecond = 1000;
constexpr int64_t MillisecondsPerMinute = 60 * MillisecondsPerSecond;
constexpr int64_t MillisecondsPerHour = 60 * MillisecondsPerMinute;
constexpr int64_t MillisecondsPerDay = 24 * MillisecondsPerHour;

// A tick is 100 nanoseconds; dates count them from the year 1.
constexpr int64_t TicksPerMillisecond = 10'000;
constexpr int64_t TicksPerMinute = TicksPerMillisecond * MillisecondsPerMinute;
constexpr int64_t TicksPerHour = TicksPerMillisecond * MillisecondsPerHour;
constexpr int64_t TicksPerDay = TicksPerMillisecond * MillisecondsPerDay;
constexpr int64_t TicksOf1970 = 621'355'968'000'000'000;

constexpr int64_t TicksFromUnix(int64_t milliseconds) { return milliseconds * TicksPerMillisecond + TicksOf1970; }
constexpr int64_t UnixFromTicks(int64_t ticks) { return (ticks - TicksOf1970) / TicksPerMillisecond; }

} // namespace Times
