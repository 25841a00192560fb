/*
 * Loads an authored challenge and stamps it with the name it was requested by, since the file's
 * own fields don't include one, then works out the amount that completes it.
 */
#include "services/challenges/DailyChallenge.h"

#include "platform/files/AuthoredRecord.h"
#include "services/settings/GameConfigMethods.h"

std::shared_ptr<const DailyChallenge> DailyChallenge::Load(std::string_view name)
{
    auto challenge = LoadAuthored<DailyChallenge>("challenges/" + std::string(name) + ".json");
    if (challenge) challenge->name = name;
    return challenge;
}

// The server's settings can replace the target of the long challenge.
int32_t DailyChallenge::GetTarget() const
{
    const int32_t configured = GameConfigMethods::GetGameConfig().longDailyChallengeWins;
    // A setting of 0 or less keeps the authored amount.
    return name == "long_daily_quest" && configured > 0 ? configured : m_targetAmount;
}
