#pragma once

#include "realtime/connection/ConnectionParameters.h"

#include <string>

namespace OstrelRTP {

// The match server has found an opponent: who it is, and where the match takes place.
struct RoomServerInfoModel {
    static constexpr std::string_view BotOpponentId = "-1"; // the opponent is a bot, played by this device

    std::string roomId;
    std::string opponentId;
    ConnectionParameters connectionParameters;
    FIELDS(RoomServerInfoModel, roomId, opponentId, connectionParameters)
};

} // namespace OstrelRTP
