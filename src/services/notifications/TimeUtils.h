#pragma once

#include "connector/Times.h"

#include <cstdint>

// Times of day are milliseconds since midnight.
class TimeUtils {
public:
    // Both ends are inside. A window that begins after its end goes on past midnight; one that begins at its end is the
    // whole day.
    static bool IsTimeBetweenTwoTimes(int64_t timeOfDay, int64_t start, int64_t end)
    {
        return start < end ? start <= timeOfDay && timeOfDay <= end : !(end < timeOfDay && timeOfDay < start);
    }
    static int64_t TimeOfDay(int64_t localTime)
    {
        return (localTime % Times::MillisecondsPerDay + Times::MillisecondsPerDay) % Times::MillisecondsPerDay;
    }
};
