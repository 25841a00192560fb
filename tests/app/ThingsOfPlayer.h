/*
 * Takes six numbers about the current player from the backend and the same six from what the game
 * has at hand, and expects them to be equal. Only the position in the array tells what a number
 * means, so the two functions must fill it in the same order. Both require a local backend and a
 * current player.
 */
#pragma once

#include "peers/LocalPeers.h"
#include "services/commerce/CommerceMethods.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <vector>

// How many a player has: coins, gems, dust, cards and tile backs, friends and whom they have asked, lines that they
// have written.
using Things = std::array<int64_t, 6>;

inline Things operator-(Things things, const Things& others)
{
    // `things` is a copy, so it can be overwritten without changing the caller's numbers. {5, 0,
    // 0, 2, 1, 0} minus {3, 0, 0, 2, 0, 0} gives {2, 0, 0, 0, 1, 0}.
    std::ranges::transform(things, others, things.begin(), std::minus());
    return things;
}

inline int64_t Count(const std::vector<OstrelConnector::Item>& items)
{
    // Two entries with the counts 2 and 5 make 7, not 2.
    int64_t count = 0;
    for (const auto& item : items)
        count += item.count;
    return count;
}

inline int64_t CountLines(const OstrelConnector::CacheableChatThread& thread)
{
    // Lines by others in the same thread are left out; the sender must be the current player.
    return std::ranges::count(thread.MessagesList, UserMethods::Player()->userId,
                              &OstrelConnector::ChatThreadMessage::SenderUserId);
}

// What the backend has in its books.
inline Things ThingsInBooks()
{
    Backend& server = *LocalPeers::Current().GetBackend();
    Books& books = server.GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    int64_t lines = 0;
    for (const auto& thread : server.GetChats().List(player))
        lines += CountLines(server.GetChats().Read(thread.ChatThreadId, player));
    // The second argument selects the currency: 1 for coins, 10 for gems, 11 for dust, in the
    // order of `Things`.
    return {books.GetBalance(player, 1),
            books.GetBalance(player, 10),
            books.GetBalance(player, 11),
            Count(books.GetInventory(player)),
            std::ssize(server.GetFriendships().ListFriends(player)) +
                std::ssize(server.GetFriendships().ListSent(player)),
            lines};
}

// What the game shows is the same, and so are the player's record and document.
inline void ExpectAsInBooks()
{
    Backend& server = *LocalPeers::Current().GetBackend();
    const auto player = UserMethods::Player();
    int64_t lines = 0;
    // A thread unknown to the game is skipped. If the player has written in it, the sums differ
    // and the comparison below fails.
    for (const auto& thread : server.GetChats().List(player->userId))
        if (const auto known = ChatMethods::GetCachedChatThread(thread.ChatThreadId)) lines += CountLines(*known);
    const auto friends = FriendsMethods::GetCachedFriendList();
    // The inventory and the list of friends must have been loaded, since they are used without a
    // check.
    const Things shown{CommerceMethods::AvailableCoins(),
                       CommerceMethods::AvailableGems(),
                       CommerceMethods::AvailableDust(),
                       Count(*player->inventory),
                       std::ssize(friends->users) + std::ssize(friends->pendingFriendshipRequestsSent),
                       lines};
    EXPECT_EQ(shown, ThingsInBooks());
    const auto known = server.GetPlayers().ReadFull(player->userId);
    EXPECT_EQ(known->userNameForTag, player->userNameForTag);
    EXPECT_EQ(known->applicationAvatarUrl, player->applicationAvatarUrl);
    // Both are compared as JSON text, so the state must have been stored before this is called.
    EXPECT_EQ(server.GetPlayers().ReadDocument(player->userId, "private_client_read_write_type"),
              WriteJson(UserMethods::PlayerState()));
}
