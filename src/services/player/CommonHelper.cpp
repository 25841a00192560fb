/*
 * Answers small questions from shared state: the player's progress, the server's time and local
 * time, and the titles of currencies. It keeps no state of its own, so results follow the player
 * document, settings and preferences at the time of the call.
 */
#include "services/player/CommonHelper.h"

#include "connector/Times.h"
#include "connector/Utils.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"
#include "ui/texts/Text.h"

#include <utility>

bool CommonHelper::IsTutorial()
{
    const auto player = UserMethods::Player();
    // Players with experience have played before, even if their document was lost.
    if (player && player->GetExperience() > 1) return false;
    return !UserMethods::PlayerState().TutorialPlayed;
}

int32_t CommonHelper::IntroMatchCount() { return UserMethods::PlayerState().IntroGamesCount; }

int64_t CommonHelper::GetCurrentServerTime()
{
    // Lets testers change the time with the device's clock.
    const bool isForced = !KestrinHost::IsProduction() && Preferences::Current().Get("forceLocalTime", 0) >= 1;
    const auto settings = CommonMethods::GetSettings();
    if (isForced || !settings) return Time::UtcNow();
    // Advances the server's timestamp by the time since it came. Example: a timestamp of
    // 1,000,000, received at 5,000 and read at 8,000, gives 1,003,000.
    const int64_t sinceSettingsCame = Time::Milliseconds() - CommonMethods::GetOffsetTimestamp();
    return settings->timestamp + sinceSettingsCame;
}

int64_t CommonHelper::GetCurrentServerTicks() { return Times::TicksFromUnix(GetCurrentServerTime()); }

int64_t CommonHelper::GetLocalOffset(int64_t milliseconds)
{
    return OstrelConnector::Utils::GetUtcOffset(milliseconds);
}

int64_t CommonHelper::TimestampInMilliSecondsLocalTime(int64_t milliseconds)
{
    // Uses the offset at the converted moment, not today's, so that dates across a change to
    // summer time come out right.
    return milliseconds + GetLocalOffset(milliseconds);
}

std::string CommonHelper::GetCurrencyString(std::string_view currencyId)
{
    // By the ids of `CommerceCurrencyTypes`.
    constexpr std::pair<std::string_view, std::string_view> Titles[] = {
        {"1", "tooltip.coins_title"}, {"10", "tooltip.gems_title"}, {"11", "tooltip.blue_gems_title"}};
    for (const auto& [id, key] : Titles)
        if (id == currencyId) return Text(key);
    return {};
}
