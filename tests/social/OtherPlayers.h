#pragma once

#include "connector/Times.h"
#include "peers/backend/Backend.h"
#include "peers/realtime/RealtimeServers.h"
#include "services/player/TarnwickUser.h"

#include <initializer_list>
#include <string>
#include <utility>

// Lets other players of the same backend act without a device, such as friends who write to the player.
struct OtherPlayers {
    static constexpr int64_t Game = 0;      // as a message's author: the game has written it
    static constexpr int64_t FirstChat = 1; // the id of the backend's first chat

    Backend& backend;
    int64_t player; // the id of the player under test

    // Returns the new player's id.
    int64_t Add(const std::string& name, const std::string& number = "1180", const std::string& portrait = "hare",
                int32_t trophies = 300)
    {
        Players& players = backend.GetPlayers();
        const int64_t id = players.Create(name);
        TarnwickUser user = *players.ReadPublic(id);
        user.username = user.userNameForTag = name;
        user.userNameDigitTag = number;
        user.avatarId2 = 1; // has uploaded a picture
        user.applicationAvatarUrl = "/pictures/portrait_" + portrait;
        players.Update(id, user);
        players.WriteDocument(id, "public_client_read_write_type",
                              WriteJson(TWPublicReadWriteUserState{.trophies = trophies}));
        return id;
    }
    // Makes somebody a friend of the player, and calls `SetOnline` for them.
    void Befriend(int64_t id, int64_t secondsAway = 0, OnlineApplicationActivity activity = {})
    {
        backend.GetFriendships().Invite(id, player);
        backend.GetFriendships().Invite(player, id);
        SetOnline(id, secondsAway, activity);
    }
    // A friend stays online only for a while after this. With `secondsAway`, they were last seen that long ago.
    void SetOnline(int64_t id, int64_t secondsAway = 0, OnlineApplicationActivity activity = {})
    {
        backend.GetPlayers().SetPresence(id, backend.Now() - secondsAway * 1000, static_cast<int64_t>(activity));
    }
    // A friend challenges the player to a match.
    void Challenge(int64_t id, const std::string& language = "en")
    {
        backend.GetRealtimeServers().matches.Challenge({id, {}}, {id, player, "tarnwick", language});
    }
    // Writes messages into the chat with a friend, each with its author. Returns the chat's id.
    int64_t Write(int64_t id, std::initializer_list<std::pair<int64_t, const char*>> messages, int64_t hoursAgo = 0)
    {
        const int64_t chat = backend.GetChats().FindOrStart({player, id});
        for (const auto& [author, message] : messages)
            backend.GetChats().Write(chat, author == Game ? id : author, message,
                                     author == Game ? Chats::WrittenBy::Game : Chats::WrittenBy::Player,
                                     backend.Now() - hoursAgo * Times::MillisecondsPerHour);
        return chat;
    }
};
