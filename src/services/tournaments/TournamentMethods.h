#pragma once

#include "platform/objects/WorldValue.h"

struct Booster;

// The player's tournament.
class TournamentMethods {
public:
    // Of this run of the game.
    static inline const WorldValue<bool> m_previousTournamentGameWasWon;

    // Cards beyond the start set can be played once in a tournament, until they are recharged.
    static void SetBoosterAsConsumed(const Booster& booster);
};
