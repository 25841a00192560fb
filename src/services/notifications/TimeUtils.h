#pragma once

#include "connector/Times.h"

#include <cstdint>

// Times of day are milliseconds since midnight.
class TimeUtils {
public:
    // Both ends belong to the period. If `start` is after `end`, the period goes on past midnight. If both are equal,
    // it is the whole day.
    static bool IsTimeBetweenTwoTimes(int64_t timeOfDay, int64_t start, int64_t end)
    {
        return start < end ? start <= timeOfDay && timeOfDay <= end : !(end < timeOfDay && timeOfDay < start);
    }
    static int64_t TimeOfDay(int64_t localTime)
    {
        return (localTime % Times::MillisecondsPerDay + Times::MillisecondsPerDay) % Times::MillisecondsPerDay;
    }
};
