/*
 * Judges the player's progress through the introduction from the stored state.
 */
#include "services/CommonHelper.h"

#include "services/UserMethods.h"

bool CommonHelper::IsTutorial()
{
    const auto player = UserMethods::Player();
    // Experience above 1 outweighs an unset TutorialPlayed; without a player, the flag alone
    // decides.
    if (player && player->GetExperience() > 1) return false;
    return !UserMethods::PlayerState().TutorialPlayed;
}

int32_t CommonHelper::IntroMatchCount() { return UserMethods::PlayerState().IntroGamesCount; }
