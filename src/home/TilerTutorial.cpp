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
        // The backend gives new players a name that begins with "auto".
        const bool hasName = player && !ToUpperCase(player->username.value_or("")).starts_with("AUTO");
        if (hasName && !CommonHelper::IsTutorial()) ShowFirstChallenge();
        if (CanStartTutorial() && IsClaimTutorialValid()) TriggerTellUserToOpenQuest();
    });
}

// Lets the guide point at the first challenge if that is due, even if the backend hasn't confirmed a new name yet.
void TilerTutorial::ShowFirstChallenge()
{
    if (UserMethods::Player() && ShouldShowFirstChallenge()) OnChangeUsernameHidden(); // points at the challenge
}

// `TutorialTiler` is the guide, who leads through one tutorial at a time.
bool TilerTutorial::CanStartTutorial() const
{
    return UserMethods::Player() && !TutorialTiler::IsRunningTutorial() &&
           NavigationManager::Instance()->CurrentView() != m_levelUpView.Get();
}

Sequence TilerTutorial::LeadToPack()
{
    RevealCardEffect& card = m_boosterCardReveal->GetRevealCardEffect();
    // The player may also buy a single card. A card from a pack is noticed by `TutorialFlowMenu::LeadToPack`.
    card.OnCardCardOpenFinished.Add(this, [this](const auto& booster) {
        if (!m_purchasedBooster) MarkShopTutorialAsDone(); // the event comes again when the player taps the card
        m_purchasedBooster = booster;
    });
    const RunningSequence tutorial = StartSequence(TutorialFlowMenu::LeadToPack());
    // The sequence turns this mode on before its first wait. Here the pack may give any card, not just the tutorial's.
    BoosterPackOpen::Instance()->SetTutorialMode(false);
    co_await tutorial;
    // If the player has bought a single card, the view that shows it may still be open.
    co_await Until([this] {
        const NavigationManager& navigation = *NavigationManager::Instance();
        return !navigation.HasViewControllerInStack(m_boosterCardReveal->GetViewController()) &&
               !navigation.IsRunningViewAction();
    });
    card.OnCardCardOpenFinished.Remove(this);
}
