#pragma once

#include "peers/realtime/Room.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

// All rooms. Knows no sockets: the code that carries the messages calls `Update` a few times a second.
class RoomServer {
public:
    explicit RoomServer(RoomRules rules = {}, RewardFunction reward = {});

    // The first player begins.
    std::shared_ptr<Room> Open(std::array<MatchPlayer, 2> players, int64_t now);
    void Update(int64_t now);
    // Finishes all matches. Called before the server stops.
    void Finish();
    // The current turn of the match that the player is in.
    std::optional<int32_t> FindTurnOf(int64_t userId) const;

private:
    const RoomRules m_rules;
    const RewardFunction m_reward;
    std::vector<std::shared_ptr<Room>> m_rooms;
};
