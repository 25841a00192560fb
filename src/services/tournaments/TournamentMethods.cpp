#include "services/tournaments/TournamentMethods.h"

#include "services/boosters/BoosterLoader.h"
#include "services/player/UserMethods.h"

#include <algorithm>

void TournamentMethods::SetBoosterAsConsumed(const Booster& booster)
{
    const std::string& name = booster.boosterInternalName;
    std::vector<std::string>& usages = UserMethods::PlayerState().TournamentBoosterUsages;
    if (BoosterLoader::Instance()->IsStartBooster(name) || std::ranges::find(usages, name) != usages.end()) return;
    usages.push_back(name);
    UserMethods::UpdatePlayerState();
}
