#pragma once

#include "platform/json/Record.h"

#include <optional>
#include <string>

namespace OstrelRTP {

enum class StateErrorType {
    UnSpecified = 0,
    StateTimeout = 1,      // no answer in time
    StateError = 2,        // an unexpected message
    ServerError = 3,       // a server has refused to go on
    ServiceDown = 4,       // the backend names no match server
    ApplicationPaused = 5, // the game was in the background
};
ENUMERATORS(StateErrorType, UnSpecified, StateTimeout, StateError, ServerError, ServiceDown, ApplicationPaused)

// Why a life cycle has failed.
struct StateErrorDescription {
    StateErrorType type = StateErrorType::UnSpecified;
    std::string message;
    std::optional<std::string> stateErrorReference; // the server's own name for the error
};

} // namespace OstrelRTP
