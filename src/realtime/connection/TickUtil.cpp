/*
 * Gives the time from `Time` and from a stopwatch of its own.
 */
#include "realtime/connection/TickUtil.h"

#include "platform/objects/Time.h"

#include <chrono>

namespace OstrelRTP {

int64_t TickUtil::GetCurrentGlobalTick() { return Time::Milliseconds(); }

int64_t TickUtil::GetStopwatchTick()
{
    // Set once, by the first call, from which the ticks are counted.
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start).count();
}

} // namespace OstrelRTP
