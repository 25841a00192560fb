#pragma once

#include "platform/json/Record.h"

#include <optional>
#include <string>

namespace OstrelRTP {

enum class StateErrorType {
    UnSpecified = 0,
    StateTimeout = 1,
    StateError = 2,
    ServerError = 3,
    ServiceDown = 4,
    ApplicationPaused = 5,
};
ENUMERATORS(StateErrorType, UnSpecified, StateTimeout, StateError, ServerError, ServiceDown, ApplicationPaused)

// Why a life cycle has failed.
struct StateErrorDescription {
    StateErrorType type = StateErrorType::UnSpecified;
    std::string message;
    std::optional<std::string> stateErrorReference; // the server's own name for the error
};

} // namespace OstrelRTP
