#pragma once

#include "realtime/connection/ConfiguredTimeout.h"
#include "realtime/connection/RtpConfiguration.h"

#include <functional>
#include <optional>

namespace OstrelRTP {

// How often the states of one class were tried in a life cycle, and how long the next try may take.
class TimeoutContext {
public:
    // `averageLatency` returns milliseconds.
    TimeoutContext(std::function<int()> averageLatency, std::optional<TimeoutConfiguration> configured,
                   TimeoutConfiguration builtIn);

    void AddTry();
    // Resets the current tries, but not the total.
    void Reset() { m_currentTries = 0; }
    bool HasTriesLeft() const;

    int GetCurrentTries() const { return m_currentTries; }
    int GetTotalTries() const { return m_totalTries; }
    int GetMaxTries() const { return m_configuration.Get().maxTries; }
    int GetMaxTotalTries() const;

    float GetCurrentTimeoutTimeInSec();

private:
    std::function<int()> m_averageLatency;
    ConfiguredTimeout<TimeoutConfiguration> m_configuration;
    int m_currentTries = 0;
    int m_totalTries = 0;
};

} // namespace OstrelRTP
