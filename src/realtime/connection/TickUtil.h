#pragma once

#include <cstdint>

namespace OstrelRTP {

// The device's monotonic clock, in milliseconds. It doesn't follow changes of the wall clock.
class TickUtil {
public:
    // Changes once a frame. For the main thread.
    static int64_t GetCurrentGlobalTick();
    // Changes all the time. For any thread.
    static int64_t GetStopwatchTick();
};

} // namespace OstrelRTP
