#pragma once

#include "peers/realtime/MatchServer.h"
#include "peers/realtime/RoomServer.h"
#include "peers/realtime/Tickets.h"

#include <mutex>

// The match server and the room server, with the tickets that lead to both. Without sockets: a `RealtimeListener` or
// `InProcessConnection`s bring the clients.
struct RealtimeServers {
    // While a listener runs, hold the lock to use any member. It is also held while `reward` is called.
    explicit RealtimeServers(std::mutex& lock, RoomRules roomRules = {}, MatchRules matchRules = {},
                             RewardFunction reward = {})
        : lock(lock), rooms(roomRules, std::move(reward)), matches(tickets, rooms, matchRules)
    {
    }

    // A few times a second, with the servers' clock in milliseconds.
    void Update(int64_t now)
    {
        tick = now;
        matches.Update(now);
        rooms.Update(now);
    }

    std::mutex& lock;
    int64_t tick = 0;
    Tickets tickets;
    RoomServer rooms;
    MatchServer matches;
};
