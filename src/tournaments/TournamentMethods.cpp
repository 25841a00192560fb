/*
 * Records by internal name that a booster was used in the tournament, once at most and never for
 * start boosters, and updates the player state only if the list has grown.
 */
#include "tournaments/TournamentMethods.h"

#include "boosters/BoosterLoader.h"
#include "services/UserMethods.h"

#include <algorithm>

void TournamentMethods::SetBoosterAsConsumed(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    std::vector<std::string>& usages = UserMethods::PlayerState().TournamentBoosterUsages;
    if (BoosterLoader::Instance()->IsStartBooster(name) || std::ranges::find(usages, name) != usages.end()) return;
    usages.push_back(name);
    UserMethods::UpdatePlayerState();
}
