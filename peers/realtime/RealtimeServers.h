#pragma once

#include "peers/realtime/MatchServer.h"
#include "peers/realtime/RoomServer.h"
#include "peers/realtime/Tickets.h"

#include <mutex>

// The match server and the room server, with the tickets that lead to both. Without sockets: a `RealtimeListener` or
// `InProcessConnection`s bring the clients.
struct RealtimeServers {
    explicit RealtimeServers(RoomRules roomRules = {}, MatchRules matchRules = {}, MatchReward reward = {})
        : rooms(roomRules, std::move(reward)), matches(tickets, rooms, matchRules)
    {
    }

    void Update(int64_t now)
    {
        matches.Update(now);
        rooms.Update(now);
    }

    std::mutex mutex; // held by whoever uses what follows while a listener runs
    Tickets tickets;
    RoomServer rooms;
    MatchServer matches;
};
