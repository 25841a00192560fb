/*
 * Counts what the current player has in two places, in the backend's books, friendships and chats
 * and in what the game has cached, and expects both counts to be equal. Since both sides fill the
 * same struct, one comparison covers them, and GoogleTest prints both through PrintTo if they
 * differ. Both need a local backend and a current player, as they use these pointers directly.
 */
#pragma once

#include "peers/LocalPeers.h"
#include "services/commerce/CommerceMethods.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsMethods.h"
#include "services/player/UserMethods.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <ostream>
#include <vector>

// What a player has, as numbers.
struct Possessions {
    int64_t coins = 0;
    int64_t gems = 0;
    int64_t dust = 0;
    int64_t products = 0; // cards and tile backs
    int64_t friends = 0;  // includes players who have been invited, but haven't answered yet
    int64_t messages = 0; // written by the player in chats

    // Compares each field, including those added later. The subtraction, PrintTo and the two
    // functions that fill the struct have to be extended by hand.
    bool operator==(const Possessions&) const = default;
};

// Gives the change between two counts. A field becomes negative if something was spent: 100 coins
// minus 150 coins is -50.
inline Possessions operator-(const Possessions& all, const Possessions& others)
{
    return {.coins = all.coins - others.coins,
            .gems = all.gems - others.gems,
            .dust = all.dust - others.dust,
            .products = all.products - others.products,
            .friends = all.friends - others.friends,
            .messages = all.messages - others.messages};
}

// Called by GoogleTest.
inline void PrintTo(const Possessions& all, std::ostream* out)
{
    *out << all.coins << " coins, " << all.gems << " gems, " << all.dust << " dust, " << all.products << " products, "
         << all.friends << " friends, " << all.messages << " messages";
}

inline int64_t CountProducts(const std::vector<OstrelConnector::Item>& items)
{
    // Adds up the counts, not the entries: items with the counts 3 and 1 make 4. An empty list
    // gives 0.
    int64_t count = 0;
    for (const auto& item : items)
        count += item.count;
    return count;
}

inline int64_t CountOwnMessages(const OstrelConnector::CacheableChatThread& thread)
{
    // Compares the sender of each message with the current player, so the result depends on who is
    // logged in.
    return std::ranges::count(thread.MessagesList, UserMethods::Player()->userId,
                              &OstrelConnector::ChatThreadMessage::SenderUserId);
}

// What the current player has, as the backend knows it.
inline Possessions PossessionsOnBackend()
{
    Backend& server = *LocalPeers::Current().GetBackend();
    Books& books = server.GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    int64_t messages = 0;
    // The list is used only for the ids of the threads; the messages are read thread by thread.
    for (const auto& thread : server.GetChats().List(player))
        messages += CountOwnMessages(server.GetChats().Read(thread.ChatThreadId, player));
    constexpr int32_t Coins = 1, Gems = 10, Dust = 11;
    // An invitation counts like a friend: two friends and one unanswered invitation make 3.
    return {.coins = books.GetBalance(player, Coins),
            .gems = books.GetBalance(player, Gems),
            .dust = books.GetBalance(player, Dust),
            .products = CountProducts(books.GetInventory(player)),
            .friends = std::ssize(server.GetFriendships().ListFriends(player)) +
                       std::ssize(server.GetFriendships().ListSent(player)),
            .messages = messages};
}

// Checks that the game shows what the backend has, and that the player's record and document are the same on both.
inline void ExpectSameAsBackend()
{
    Backend& server = *LocalPeers::Current().GetBackend();
    const auto player = UserMethods::Player();
    int64_t messages = 0;
    // The ids come from the backend, but the messages from the game's cache. A thread that isn't
    // cached adds nothing, so the comparison fails if the player has written in it.
    for (const auto& thread : server.GetChats().List(player->userId))
        if (const auto cached = ChatMethods::GetCachedChatThread(thread.ChatThreadId))
            messages += CountOwnMessages(*cached);
    const auto friends = FriendsMethods::GetCachedFriendList();
    // The inventory and the list of friends are used without asking whether they are there, so
    // both must be loaded before the call.
    const Possessions shown{.coins = CommerceMethods::AvailableCoins(),
                            .gems = CommerceMethods::AvailableGems(),
                            .dust = CommerceMethods::AvailableDust(),
                            .products = CountProducts(*player->inventory),
                            .friends = std::ssize(friends->users) + std::ssize(friends->pendingFriendshipRequestsSent),
                            .messages = messages};
    EXPECT_EQ(shown, PossessionsOnBackend()) << "the game shows something else than the backend has";
    const auto stored = server.GetPlayers().ReadFull(player->userId);
    EXPECT_EQ(stored->userNameForTag, player->userNameForTag);
    EXPECT_EQ(stored->applicationAvatarUrl, player->applicationAvatarUrl);
    // Compares the JSON as text. A change of the state that hasn't reached the backend yet
    // therefore fails here.
    EXPECT_EQ(server.GetPlayers().ReadDocument(player->userId, "private_client_read_write_type"),
              WriteJson(UserMethods::PlayerState()));
}
