/*
 * Fills the list of daily challenges and keeps it current. One refresh serves the opening of the
 * list, the controller's update event and an entry whose countdown has run out. It first begins
 * the challenges that are due, then shows either the single tutorial entry or the full list. A
 * claim in either closes the list.
 */
#include "home/challenges/DailyChallengeListUI.h"

#include "home/challenges/DailyChallengeUI.h"
#include "platform/objects/SceneObject.h"
#include "services/challenges/DailyChallengeController.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"

REGISTER_COMPONENT(DailyChallengeListUI)

void DailyChallengeListUI::OnStart()
{
    DailyChallengeController::Instance()->OnDailyChallengeUpdated.Add(this, &DailyChallengeListUI::UpdateUI);
    const auto closeList = [this] { NavigationManager::Instance()->Pop(*m_viewController); };
    m_tutorialDailyChallengeUI->OnClaim.Add(this, closeList);
    for (const Ref<DailyChallengeUI>& entry : m_dailyChallengeUIs) {
        entry->OnCountDownFinished.Add(this, &DailyChallengeListUI::UpdateUI);
        entry->OnClaim.Add(this, closeList);
    }
}

void DailyChallengeListUI::OnEnable() { UpdateUI(); }

void DailyChallengeListUI::UpdateUI()
{
    // The events can also arrive while the list is closed; `OnEnable` then catches up when it
    // opens.
    if (!GetObject().IsActive() || !UserMethods::Player()) return;
    DailyChallengeController& challenges = *DailyChallengeController::Instance();
    TWUserState& state = UserMethods::PlayerState();
    bool hasBegunAny = false;
    const auto count = static_cast<int>(m_dailyChallengeUIs.size());
    for (int i = 0; i < count; ++i) {
        const DailyChallengeProgress& progress = state.GetDailyChallenge(i);
        const bool isEmpty = !progress.ChallengeConfig;
        // A completed challenge whose reward is unclaimed still has its config, so it isn't
        // replaced here.
        if (!isEmpty || !progress.IsCountDownFinished()) continue;
        challenges.Begin(i);
        hasBegunAny = true;
    }
    // Saves once after the loop, however many challenges have begun.
    if (hasBegunAny) UserMethods::UpdatePlayerState();

    // A new player's first challenge is shown alone.
    const bool isNewPlayer = challenges.HasActiveChallengeTutorial();
    m_tutorialContent->SetActive(isNewPlayer);
    if (isNewPlayer) m_tutorialDailyChallengeUI->SetupDailyChallenge(/*challengeIndex=*/0);
    for (int i = 0; i < count; ++i) {
        m_dailyChallengeUIs[i]->GetObject().SetActive(!isNewPlayer);
        if (!isNewPlayer) m_dailyChallengeUIs[i]->SetupDailyChallenge(i);
    }
}
