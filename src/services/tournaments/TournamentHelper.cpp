#include "services/tournaments/TournamentHelper.h"

#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"

#include <algorithm>

std::optional<Tournament> TournamentHelper::GetActiveTournament()
{
    const std::string& active = UserMethods::PlayerState().ActiveTournamentTier;
    if (active.empty()) return {};
    for (const Tournament& tournament :
         CommonMethods::GetClientProperty("TournamentConfig1", TournamentConfig()).tournaments)
        if (std::ranges::find(tournament.tournamentTiers, active, &TournamentTier::id) !=
            tournament.tournamentTiers.end())
            return tournament;
    return {};
}
