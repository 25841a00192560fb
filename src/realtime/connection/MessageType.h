#pragma once

#include "platform/json/Record.h"

namespace OstrelRTP {

// What a message is about. Sent as 16 bits; a type that isn't listed is still a valid message.
enum class MessageType {
    KeepAlive = 0,
    RoomInitialize = 1,
    RoomClosed = 2, // the match is over; brings the last states
    RoomSwitchedServer = 3,
    RoomStatus = 4,
    RoomPlayerHandle = 5, // how many of the client's messages the room has received
    Type1ConnectionHandshake = 10,
    MatchInitialize = 20, // not used
    MatchFound = 21,
    ChallengeDeclined = 32,
    StateData = 100,
    StateRequest = 101,
    StateUpdate = 102,
    Broadcast = 200,
    BroadcastOthers = 201,
    GeneralErrorTerminate = 500,
    GeneralErrorPleaseRetry = 501,
};
ENUMERATORS(MessageType, KeepAlive, RoomInitialize, RoomClosed, RoomSwitchedServer, RoomStatus, RoomPlayerHandle,
            Type1ConnectionHandshake, MatchInitialize, MatchFound, ChallengeDeclined, StateData, StateRequest,
            StateUpdate, Broadcast, BroadcastOthers, GeneralErrorTerminate, GeneralErrorPleaseRetry)

} // namespace OstrelRTP
