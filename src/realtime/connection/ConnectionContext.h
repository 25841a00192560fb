#pragma once

#include "realtime/connection/ConfiguredTimeout.h"
#include "realtime/connection/RtpConfiguration.h"

#include <atomic>
#include <functional>
#include <optional>

namespace OstrelRTP {

// What the connections of one class share in a life cycle: how often one of them has received nothing for too long, and
// the time-out that follows from that.
class ConnectionContext {
public:
    // `averageLatency` returns milliseconds.
    ConnectionContext(std::function<int()> averageLatency, std::optional<ConnectionConfiguration> configured,
                      ConnectionConfiguration builtIn)
        : m_averageLatency(std::move(averageLatency)), m_configuration(std::move(configured), std::move(builtIn))
    {
    }

    // For any thread.
    void AddReceiveTimeout() { ++m_receiveTimeouts; }
    int GetReceiveTimeouts() const { return m_receiveTimeouts; }

    // For the main thread.
    float GetCurrentReceiveTimeoutTimeInSec()
    {
        // RT is the number of time-outs so far, L the latency.
        return m_configuration.Evaluate(
            &ConnectionConfiguration::recevieTimeoutExpression,
            {{"RT", m_receiveTimeouts.load()}, {"L", Expression::LatencyParameter(m_averageLatency())}});
    }

private:
    std::function<int()> m_averageLatency;
    ConfiguredTimeout<ConnectionConfiguration> m_configuration;
    std::atomic<int32_t> m_receiveTimeouts = 0;
};

} // namespace OstrelRTP
