/*
 * Searches the current room status for a player, and returns nothing without a status or for an
 * unknown id.
 */
#include "realtime/room/IRoomHandler.h"

namespace OstrelRTP {

std::optional<PlayerStatus> IRoomHandler::GetPlayerStatus(const std::string& playerId) const
{
    if (const std::optional<RoomStatus> status = GetRoomStatus())
        for (const PlayerStatus& player : status->playerStatuses)
            if (player.playerId == playerId) return player;
    return {};
}

} // namespace OstrelRTP
