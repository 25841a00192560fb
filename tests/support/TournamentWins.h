#pragma once

#include "peers/backend/Backend.h"
#include "peers/backend/FreeProducts.h"
#include "services/player/UserMethods.h"

#include <cstdint>
#include <string>

// As the matches of a run would leave it, on the player's device and in the backend's books.
inline void HaveWon(Backend& backend, int32_t matches)
{
    Books& books = backend.GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    UserMethods::PlayerState().TournamentWins = matches;
    for (int64_t win = books.CountClaims(player, TournamentWinRule); win < matches; ++win) {
        const int64_t time = win + 1;
        books.Claim(player, TournamentWinRule, std::to_string(time), time);
    }
}
