/*
 * Makes the badge due once there is a player with a trophy.
 */
#include "home/records/RankingNotification.h"

#include "services/player/UserMethods.h"

REGISTER_COMPONENT(RankingNotification)

bool RankingNotification::IsDue() const
{
    return UserMethods::Player() && UserMethods::PublicPlayerState().trophies > 0;
}
