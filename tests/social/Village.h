/*
 * Sets up players directly in the backend's services, then ties them to `player` by friendship,
 * presence and chat. The id that `Add` returns is what `Befriend` and `Write` take.
 */
#pragma once

#include "connector/Times.h"
#include "peers/backend/Backend.h"
#include "services/player/TarnwickUser.h"

#include <initializer_list>
#include <string>
#include <utility>

// Other players of the same backend, who have no device.
struct Village {
    // Only a reference, so the backend must outlive this object.
    Backend& backend;
    int64_t player;

    int64_t Add(const std::string& name, const std::string& number, const std::string& face, int32_t trophies)
    {
        Players& players = backend.GetPlayers();
        const int64_t id = players.Create(name);
        // This is a copy: the changes below reach the backend only through `Update`.
        TarnwickUser user = *players.ReadPublic(id);
        user.username = user.userNameForTag = name;
        user.userNameDigitTag = number;
        user.avatarId2 = 1;
        user.applicationAvatarUrl = "/pictures/portrait_" + face;
        players.Update(id, user);
        players.WriteDocument(id, "public_client_read_write_type",
                              WriteJson(TWPublicReadWriteUserState{.trophies = trophies}));
        return id;
    }
    void Befriend(int64_t id, int64_t secondsAway, OnlineApplicationActivity activity = {})
    {
        backend.GetFriendships().Invite(id, player);
        backend.GetFriendships().Invite(player, id);
        // Presence is a time in milliseconds: 90 seconds away gives now - 90,000.
        backend.GetPlayers().SetPresence(id, backend.Now() - secondsAway * 1000, static_cast<int64_t>(activity));
    }
    int64_t Write(int64_t id, std::initializer_list<std::pair<int64_t, const char*>> lines, int64_t hoursAgo = 0)
    {
        const int64_t chat = backend.GetChats().FindOrStart({player, id});
        // Author 0 marks a line of the game, stored under `id`; any other author is itself the
        // writer's id. `hoursAgo` shifts all lines alike.
        for (const auto& [author, line] : lines)
            backend.GetChats().Write(chat, author == 0 ? id : author, line,
                                     author == 0 ? Chats::WrittenBy::Game : Chats::WrittenBy::Player,
                                     backend.Now() - hoursAgo * Times::MillisecondsPerHour);
        return chat;
    }
};
