#pragma once

#include "platform/json/Record.h"

namespace OstrelRTP {

// How far a life cycle has come, as the rest of the game sees it.
enum class ProcessState {
    Matching = 0,
    Matched = 1,
    ConnectedToRoom = 2,
    ReconnectingToRoom = 3,
    Ended = 4,
    Error = 5,
    Challenging = 6,
    ChallengeDeclined = 7,
};
ENUMERATORS(ProcessState, Matching, Matched, ConnectedToRoom, ReconnectingToRoom, Ended, Error, Challenging,
            ChallengeDeclined)

} // namespace OstrelRTP
