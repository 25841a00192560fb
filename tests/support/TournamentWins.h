#pragma once

#include "peers/backend/Backend.h"
#include "peers/backend/FreeProducts.h"
#include "services/RtpHost.h"
#include "services/player/UserMethods.h"
#include "services/tournaments/TournamentMethods.h"

#include <cstdint>
#include <string>

// Gives the player's tournament run that many wins, on the device and in the backend's books.
inline void SetTournamentWins(Backend& backend, int32_t wins)
{
    Books& books = backend.GetPlayers().GetBooks();
    const int64_t player = UserMethods::Player()->userId;
    UserMethods::PlayerState().TournamentWins = wins;
    for (int64_t win = books.CountClaims(player, TournamentWinRule); win < wins; ++win) {
        const int64_t time = win + 1; // another for each win, since the books ignore a claim that they have already
        books.Claim(player, TournamentWinRule, std::to_string(time), time);
    }
}

// Records a tournament match as the result screen does. The menus show the match's result when they open next.
inline void EndTournamentMatch(Backend& backend, bool won)
{
    if (won)
        SetTournamentWins(backend, UserMethods::PlayerState().TournamentWins + 1);
    else
        ++UserMethods::PlayerState().TournamentLosses;
    UserMethods::UpdatePlayerState();
    TournamentMethods::m_previousTournamentGameWasWon = won;
    OstrelRTP::RtpHost::Instance()->CurrentGameType = OstrelRTP::GameType::Tournament;
}
