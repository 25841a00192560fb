#pragma once

#include "platform/json/Record.h"

#include <string>
#include <vector>

namespace OstrelRTP {

enum class ConnectionStatus { NotYetConnected = 0, Connected = 1, Disconnected = 2 };
ENUMERATORS(ConnectionStatus, NotYetConnected, Connected, Disconnected)

// A member of a room, as the room sees its connection.
struct PlayerStatus {
    std::string playerId;
    ConnectionStatus status = ConnectionStatus::NotYetConnected;
    int latency = 0; // milliseconds
};

struct RoomStatus {
    std::vector<PlayerStatus> playerStatuses;
};

} // namespace OstrelRTP
