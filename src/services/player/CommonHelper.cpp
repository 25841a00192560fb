#include "services/player/CommonHelper.h"

#include "platform/objects/Time.h"
#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"

bool CommonHelper::IsTutorial()
{
    const auto player = UserMethods::Player();
    if (player && player->GetExperience() > 1) return false;
    return !UserMethods::PlayerState().TutorialPlayed;
}

int32_t CommonHelper::IntroMatchCount() { return UserMethods::PlayerState().IntroGamesCount; }

int64_t CommonHelper::GetCurrentServerTime()
{
    const auto settings = CommonMethods::GetSettings();
    if (!settings) return Time::UtcNow();
    return settings->timestamp + Time::Milliseconds() - CommonMethods::GetOffsetTimestamp();
}
