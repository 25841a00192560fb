/*
 * Makes the badge due from the level in the game's configuration on; without a player it isn't
 * due.
 */
#include "home/records/LeagueTabNotification.h"

#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(LeagueTabNotification)

bool LeagueTabNotification::IsDue() const
{
    const auto player = UserMethods::Player();
    return player && player->GetLevel() >= GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel;
}
