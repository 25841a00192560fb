#pragma once

struct Booster;

// The player's tournament.
class TournamentMethods {
public:
    // Cards beyond the start set can be played once in a tournament, until they are recharged.
    static void SetBoosterAsConsumed(const Booster& booster);
};
