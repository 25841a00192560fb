#pragma once

#include <cstdint>

enum class TournamentMatch { None, Open, Won }; // `Open`: not won, or not over yet

// What this device's match has at stake, stored before the match begins and cleared when its result is shown. If the
// game is closed in between, its next start settles the match by these notes.
//
// Changes stay in memory until `Save`. Call it once all notes that belong together are changed: the next start must not
// find half of them.
class MatchStakes {
public:
    static void StakeTrophies();
    static bool AreTrophiesAtStake();
    // What the next start adds to the player's trophies. Until the match has a result, this is the price of leaving.
    static void SetTrophyChange(int32_t change);
    static int32_t GetTrophyChange();
    static void SettleTrophies(); // nothing is at stake any more

    static void SetTournamentMatch(TournamentMatch match);
    static TournamentMatch GetTournamentMatch();

    static void Save();
};
