#pragma once

#include "services/tournaments/TournamentConfig.h"

#include <optional>

// What the configuration says about the player's tournament.
class TournamentHelper {
public:
    // None while the player takes part in none.
    static std::optional<Tournament> GetActiveTournament();
};
