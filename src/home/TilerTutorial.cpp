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

// Waits a moment, as the other components of the menus may wake in the same frame.
void TilerTutorial::OnEnable()
{
    CallLater(0.1f, [this] {
        const auto player = UserMethods::LoggedIn() ? UserMethods::Player() : nullptr;
        const bool hasName = player && !ToUpperCase(player->username.value_or("")).starts_with("AUTO");
        if (hasName && !CommonHelper::IsTutorial()) ShowFirstChallenge();
        if (CanStartTutorial() && IsClaimTutorialValid()) TriggerTellUserToOpenQuest();
    });
}

// Unlike `IsTutorialQuestValid`, this doesn't wait until the backend has confirmed a new name.
void TilerTutorial::ShowFirstChallenge()
{
    if (UserMethods::Player() && ShouldShowFirstChallenge()) OnChangeUsernameHidden();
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
        if (!m_purchasedBooster) MarkShopTutorialAsDone();
        m_purchasedBooster = booster;
    });
    const RunningSequence tutorial = StartSequence(TutorialFlowMenu::LeadToPack());
    BoosterPackOpen::Instance()->SetTutorialMode(false); // any card will do
    co_await tutorial;
    co_await Until([this] {
        const NavigationManager& navigation = *NavigationManager::Instance();
        return !navigation.HasViewControllerInStack(m_boosterCardReveal->GetViewController()) &&
               !navigation.IsRunningViewAction();
    });
    card.OnCardCardOpenFinished.Remove(this);
}
