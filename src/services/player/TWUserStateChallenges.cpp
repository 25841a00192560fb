#include "services/challenges/DailyChallenge.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"

#include <algorithm>

// The first call parses what the document stores. During the tutorial it begins the tutorial's challenge instead, and
// saves the document.
std::vector<DailyChallengeProgress>* TWUserState::GetActiveDailyChallenges()
{
    if (!m_activeDailyChallenges.empty()) return &m_activeDailyChallenges;
    if (!UserMethods::Player()) return nullptr;
    if (!ActiveChallenges) ActiveChallenges.emplace();
    if (const auto* controller = CommonHelper::IsTutorial() ? DailyChallengeController::Instance() : nullptr) {
        if (const auto challenge = controller->GetNewChallenge(/*challengeIndex=*/0)) {
            m_activeDailyChallenges.emplace_back(challenge->name, 0, 0, 0); // no pause, and nothing done yet
            DailyChallengesUpdated();
            UserMethods::UpdatePlayerState();
        }
    } else if (!ActiveChallenges->empty()) {
        for (const std::string& stored : *ActiveChallenges)
            m_activeDailyChallenges.emplace_back(stored);
    } else if (!ActiveChallenge.value_or("").empty()) { // stored by an earlier version, which counted no matches
        m_activeDailyChallenges.emplace_back(*ActiveChallenge, DailyChallengeTimestampEnd, CompletedAmountOnChallenge,
                                             0);
        DailyChallengesUpdated();
    }
    return &m_activeDailyChallenges;
}

int32_t TWUserState::GetActiveChallengeCount() const
{
    const int32_t ofEarlierVersion = ActiveChallenge.value_or("").empty() ? 0 : 1;
    return ActiveChallenges ? std::max(static_cast<int32_t>(ActiveChallenges->size()), ofEarlierVersion)
                            : ofEarlierVersion;
}

void TWUserState::EnsureChallenge(int32_t index)
{
    GetActiveDailyChallenges();
    if (std::ssize(m_activeDailyChallenges) <= index) m_activeDailyChallenges.resize(index + 1);
}

DailyChallengeProgress& TWUserState::GetDailyChallenge(int32_t index)
{
    EnsureChallenge(index);
    return m_activeDailyChallenges[index];
}

// Leaves the slot's progress as it is, so the slot must be empty.
void TWUserState::SetDailyChallenge(int32_t index, const std::shared_ptr<const DailyChallenge>& challenge)
{
    DailyChallengeProgress& progress = GetDailyChallenge(index);
    progress.ChallengeConfig = challenge;
    progress.ActiveChallenge = challenge ? challenge->name : "";
    progress.DailyChallengeTimestampEnd = 0;
    DailyChallengesUpdated();
}

void TWUserState::DailyChallengesUpdated()
{
    ActiveChallenges.emplace();
    for (const DailyChallengeProgress& progress : m_activeDailyChallenges)
        ActiveChallenges->push_back(progress.ParseToString());
}

void TWUserState::ResetChallenges()
{
    ActiveChallenges.reset();
    // During the tutorial, the getter begins its challenge anew.
    if (!std::exchange(m_activeDailyChallenges, {}).empty()) GetActiveDailyChallenges();
    DailyChallengesUpdated();
}
