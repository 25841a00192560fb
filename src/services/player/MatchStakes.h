#pragma once

#include <cstdint>

enum class CupMatch { None, Open, Won };

// What this device's match has at stake: noted before it begins, settled when its result is shown. If the game is
// closed in between, its next start goes by these notes.
//
// Changes stay in memory until `Save`. Call it once all notes that belong together are changed: the next start must not
// find half of them.
class MatchStakes {
public:
    static void StakeTrophies();
    static bool AreTrophiesAtStake();
    // What the next start adds to the player's trophies: first the price of leaving, then what the result brings.
    static void SetTrophyChange(int32_t change);
    static int32_t GetTrophyChange();
    static void SettleTrophies();

    static void SetCupMatch(CupMatch match);
    static CupMatch GetCupMatch();

    static void Save();
};
