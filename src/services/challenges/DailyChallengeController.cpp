#include "services/challenges/DailyChallengeController.h"

#include "platform/files/Preferences.h"
#include "platform/objects/Random.h"
#include "services/boosters/BoosterHelper.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"

#include <algorithm>

REGISTER_COMPONENT(DailyChallengeController)

namespace {

constexpr const char* m_previousChallengeKey = "previousChallenge";

std::string PreviousChallenge() { return Preferences::Current().Get(m_previousChallengeKey, ""); }

} // namespace

DailyChallengeController::Challenge DailyChallengeController::GetChallengeWithName(std::string_view name) const
{
    if (name.empty()) return nullptr;
    for (const auto* list : {&m_allChallenges, &m_stagedQuestsAfterTutorial}) {
        const auto found = std::ranges::find(
            *list, name, [](const Challenge& challenge) -> std::string_view { return challenge->name; });
        if (found != list->end()) return *found;
    }
    for (const Challenge& challenge : {m_tutorialQuest, m_longDailyChallengeQuest})
        if (challenge && challenge->name == name) return challenge;
    return nullptr;
}

DailyChallengeController::Challenge DailyChallengeController::GetNewChallenge(int32_t challengeIndex) const
{
    if (challengeIndex != 0) return m_longDailyChallengeQuest;
    return CommonHelper::IsTutorial() ? m_tutorialQuest : GetValidChallenge();
}

DailyChallengeController::Challenge DailyChallengeController::GetValidChallenge() const
{
    const std::string previous = PreviousChallenge();
    const auto& staged = m_stagedQuestsAfterTutorial;
    const auto last = std::ranges::find(staged, previous, [](const Challenge& quest) { return quest->name; });
    if (last != staged.end() && last + 1 != staged.end()) return *(last + 1);

    std::vector<Challenge> valid = m_allChallenges;
    std::erase_if(valid, [&](const Challenge& challenge) { return !IsConditionsValid(*challenge); });
    std::vector<Challenge> others = valid;
    std::erase_if(others, [&](const Challenge& challenge) { return challenge->name == previous; });
    if (!others.empty()) return Random::Pick(others);
    return valid.empty() ? nullptr : valid.front(); // rather the same again than none
}

bool DailyChallengeController::IsConditionsValid(const DailyChallenge& challenge) const
{
    const DailyChallenge::Objective& objective = challenge.GetObjective();
    const auto player = UserMethods::Player();
    switch (objective.GetQuest()) {
    case DailyChallenge::Quest::UseBoosterWithName:
        return BoosterHelper::IsUserOwningBooster(objective.m_stringValue);
    case DailyChallenge::Quest::SelectProfilePicture:
        return !player || player->avatarId2 != 1 || player->applicationAvatarUrl.value_or("").empty();
    case DailyChallenge::Quest::PlayTournamentGames:
        return player && player->GetLevel() >= GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel;
    default:
        return true;
    }
}
