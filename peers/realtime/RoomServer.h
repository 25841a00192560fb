#pragma once

#include "peers/realtime/Room.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

// Holds the rooms of all matches.
class RoomServer {
public:
    explicit RoomServer(RoomRules rules = {}, RewardFunction reward = {});

    // Opens a room for a match. The first player has the first turn. `now` is the servers' clock, in milliseconds.
    std::shared_ptr<Room> Open(std::array<MatchPlayer, 2> players, int64_t now);
    void Update(int64_t now); // also removes the rooms that are no longer needed
    // Ends all matches by their score. To be called before the server stops.
    void Finish();
    // Returns the current turn of the player's match, from 1; nothing if the player isn't in a match.
    std::optional<int32_t> FindTurnOf(int64_t userId) const;

private:
    const RoomRules m_rules;
    const RewardFunction m_reward;
    std::vector<std::shared_ptr<Room>> m_rooms;
};
