#pragma once

#include "peers/realtime/MatchServer.h"
#include "peers/realtime/RoomServer.h"
#include "peers/realtime/Tickets.h"

#include <mutex>

// The match server, which finds opponents, and the room server, on which they play. Neither knows sockets: clients
// connect through a `RealtimeListener`, or through an `InProcessConnection` if they run in the same process.
struct RealtimeServers {
    // `lock` guards all members while a listener runs. It is also held while `reward` is called.
    explicit RealtimeServers(std::mutex& lock, RoomRules roomRules = {}, MatchRules matchRules = {},
                             RewardFunction reward = {})
        : lock(lock), rooms(roomRules, std::move(reward)), matches(tickets, rooms, matchRules)
    {
    }

    // To be called a few times a second. `now` is the servers' own clock, in milliseconds.
    void Update(int64_t now)
    {
        tick = now;
        matches.Update(now);
        rooms.Update(now);
    }

    std::mutex& lock;
    int64_t tick = 0; // `now` of the latest update
    Tickets tickets;
    RoomServer rooms;
    MatchServer matches;
};
