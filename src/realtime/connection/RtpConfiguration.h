#pragma once

#include "platform/json/Record.h"

#include <map>
#include <optional>
#include <string>

namespace OstrelRTP {

// How long a connection may stay silent, in seconds. The server's documents spell the member this way.
struct ConnectionConfiguration {
    std::optional<std::string> recevieTimeoutExpression;
    FIELDS(ConnectionConfiguration, recevieTimeoutExpression)
};

// How often a state is tried, and for how many seconds.
struct TimeoutConfiguration {
    int maxTries = 0;
    int maxTotalTries = 0; // 0: no limit
    std::optional<std::string> timeoutExpression;
    FIELDS(TimeoutConfiguration, maxTries, maxTotalTries, timeoutExpression)
};

// What the server changes of the built-in time-outs, by class name.
struct RtpConfiguration {
    std::map<std::string, ConnectionConfiguration> connections;
    std::map<std::string, TimeoutConfiguration> stateTimeouts;
    FIELDS(RtpConfiguration, connections, stateTimeouts)
};

} // namespace OstrelRTP
