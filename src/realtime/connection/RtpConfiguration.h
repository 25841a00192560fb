#pragma once

#include "platform/json/Record.h"

#include <map>
#include <optional>
#include <string>

namespace OstrelRTP {

// How long a connection may stay silent, in seconds. The server's documents spell the member this way. The expression
// can use RT, the number of time-outs so far, and L, the latency in seconds.
struct ConnectionConfiguration {
    std::optional<std::string> recevieTimeoutExpression;
    FIELDS(ConnectionConfiguration, recevieTimeoutExpression)
};

// How often the states of one class are tried, and for how many seconds each time. The expression can use T (the
// earlier tries since the last success), TT (all earlier tries) and L (the latency in seconds).
struct TimeoutConfiguration {
    int maxTries = 0;      // since the last success
    int maxTotalTries = 0; // in the whole life cycle; 0: no limit
    std::optional<std::string> timeoutExpression;
    FIELDS(TimeoutConfiguration, maxTries, maxTotalTries, timeoutExpression)
};

// The configurations that replace the built-in ones, by class name. The server sends them.
struct RtpConfiguration {
    std::map<std::string, ConnectionConfiguration> connections;
    std::map<std::string, TimeoutConfiguration> stateTimeouts;
    FIELDS(RtpConfiguration, connections, stateTimeouts)
};

} // namespace OstrelRTP
