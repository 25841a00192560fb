#include "home/TilerTutorial.h"

#include "collection/BoosterCardReveal.h"
#include "collection/packs/BoosterPackOpen.h"
#include "collection/packs/RevealCardEffect.h"
#include "platform/text/Text.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/TutorialTiler.h"

REGISTER_COMPONENT(TilerTutorial)

void TilerTutorial::OnStart()
{
    m_changeUsername->OnHidden.Add(this, &TilerTutorial::ShowFirstChallenge);
    m_dailyRewardClaimView->OnHidden.Add(this, [this] {
        if (CanStartTutorial() && IsShopTutorialValid()) TriggerShopTutorial();
    });
}

// A little later: the menus may wake in the same frame.
void TilerTutorial::OnEnable()
{
    CallLater(0.1f, [this] {
        const auto player = UserMethods::LoggedIn() ? UserMethods::Player() : nullptr;
        const bool hasName = player && !ToUpperCase(player->username.value_or("")).starts_with("AUTO");
        if (hasName && !CommonHelper::IsTutorial()) ShowFirstChallenge();
        if (CanStartTutorial() && IsClaimTutorialValid()) TriggerTellUserToOpenQuest();
    });
}

// Also while a new name is still on its way to the backend.
void TilerTutorial::ShowFirstChallenge()
{
    if (UserMethods::Player() && IsFirstChallengeBegun()) OnChangeUsernameHidden();
}

bool TilerTutorial::CanStartTutorial() const
{
    return UserMethods::Player() && !TutorialTiler::IsRunningTutorial() &&
           NavigationManager::Instance()->CurrentView() != m_levelUpView.Get();
}

Sequence TilerTutorial::LeadToPack()
{
    RevealCardEffect& card = m_boosterCardReveal->GetRevealCardEffect();
    card.OnCardCardOpenFinished.Add(this, [this](const auto& booster) {
        if (!m_purchasedBooster) RememberShopWasSeen();
        m_purchasedBooster = booster;
    });
    const RunningSequence way = StartSequence(TutorialFlowMenu::LeadToPack());
    BoosterPackOpen::Instance()->SetTutorialMode(false); // whatever the pack holds
    co_await way;
    co_await Until([this] {
        const NavigationManager& navigation = *NavigationManager::Instance();
        return !navigation.HasViewControllerInStack(m_boosterCardReveal->GetViewController()) &&
               !navigation.IsRunningViewAction();
    });
    card.OnCardCardOpenFinished.Remove(this);
}
