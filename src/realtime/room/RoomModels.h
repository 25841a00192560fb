#pragma once

#include "platform/json/Record.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Parts of the protocol that this client doesn't use.
namespace OstrelRTP {

// The content of `MessageType::RoomSwitchedServer`: the server on which the room is now.
struct RoomSwitchedServerModel {
    std::string ip;
    int32_t port = 0;
    FIELDS(RoomSwitchedServerModel, ip, port)
};

struct RoomInitializationParameters {
    std::string gameType;
    int64_t validUntil = 0;
    bool waitingForPlayers = false;
    std::vector<std::string> involvedPlayers;
    std::map<std::string, std::string> roomSettings;
    FIELDS(RoomInitializationParameters, gameType, validUntil, waitingForPlayers, involvedPlayers, roomSettings)
};

} // namespace OstrelRTP
