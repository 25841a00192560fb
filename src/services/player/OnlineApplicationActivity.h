/*
 * Gives the player's activities fixed numbers, so a value that is added must not shift the ones
 * already in use.
 */
#pragma once

#include <cstdint>

// What the player is doing, as friends see it. Sent by number.
enum class OnlineApplicationActivity : int32_t {
    Online = 0,
    LookingForOpponent = 1,
    // The value is the turn plus one, or plus eleven in a tournament: turn 3 is 4 here and 14
    // there.
    PlayingTurn1 = 2,
    PlayingTurn2 = 3,
    PlayingTurn3 = 4,
    PlayingTurn4 = 5,
    PlayingTurn5 = 6,
    PlayingTurn6 = 7,
    PlayingTurn7 = 8,
    PlayingTurn8 = 9,
    PlayingTurn9 = 10,
    PlayingTurn10 = 11,
    PlayingTournamentTurn1 = 12,
    PlayingTournamentTurn2 = 13,
    PlayingTournamentTurn3 = 14,
    PlayingTournamentTurn4 = 15,
    PlayingTournamentTurn5 = 16,
    PlayingTournamentTurn6 = 17,
    PlayingTournamentTurn7 = 18,
    PlayingTournamentTurn8 = 19,
    PlayingTournamentTurn9 = 20,
    PlayingTournamentTurn10 = 21,
    StartedPlayingTournament = 22,
    PlayingTournament = 23,
};
