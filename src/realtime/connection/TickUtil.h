#pragma once

#include <cstdint>

namespace OstrelRTP {

// The device's monotonic clock, in milliseconds. It doesn't follow changes of the wall clock.
class TickUtil {
public:
    // Moves once a frame. Main thread.
    static int64_t GetCurrentGlobalTick();
    // Moves all the time, for threads that have no frames.
    static int64_t GetStopwatchTick();
};

} // namespace OstrelRTP
