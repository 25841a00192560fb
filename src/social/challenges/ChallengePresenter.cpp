#include "social/challenges/ChallengePresenter.h"

#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "services/friends/ObserverHandler.h"
#include "social/challenges/FriendChallenge.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/shades/TutorialTiler.h"

#include <algorithm>

REGISTER_COMPONENT(ChallengePresenter)

void ChallengePresenter::OnEnable()
{
    ObserverHandler& observer = *GetComponent<ObserverHandler>();
    observer.OnChallenged.Add(this, &ChallengePresenter::OnChallenged);
    observer.OnChallengeWithdrawn.Add(this, &ChallengePresenter::OnWithdrawn);
}

void ChallengePresenter::OnDisable()
{
    ObserverHandler& observer = *GetComponent<ObserverHandler>();
    observer.OnChallenged.Remove(this, &ChallengePresenter::OnChallenged);
    observer.OnChallengeWithdrawn.Remove(this, &ChallengePresenter::OnWithdrawn);
}

void ChallengePresenter::OnChallenged(const OstrelRTP::Challenge&) { PushChallengeView(); }

// Tells the player only if the popup is asking them about this challenge. The popup may also be open for a challenge
// that they have sent themselves.
void ChallengePresenter::OnWithdrawn()
{
    if (NavigationManager::Instance()->HasViewControllerInStack(*m_friendChallengeViewController) &&
        m_friendChallengeView->IsPlayerAsked())
        m_friendChallengeView->OpponentDeclinedAlert();
}

void ChallengePresenter::PushChallengeView()
{
    if (!GetComponent<ObserverHandler>()->GetActiveChallenge()) return; // it has been withdrawn
    NavigationManager& navigation = *NavigationManager::Instance();
    if (navigation.IsRunningViewAction()) return PushWhenIdle();
    const ViewController* top = navigation.CurrentView();
    if (!top || top == m_friendChallengeViewController.Get()) return; // the popup is open already
    if (std::ranges::any_of(m_viewsToNotPushInviteOn, [&](const auto& view) { return view == top; }))
        // Tries again when that view has closed.
        return navigation.OnModalHidden.Add(this, &ChallengePresenter::OnModalHidden);
    if (TutorialTiler::IsRunningTutorial())
        return TutorialTiler::Instance()->OnTutorialFinished.Add(this, &ChallengePresenter::TutorialFinished);
    if (!top->isPopup) return ShowView();
    navigation.Pop(); // closes the popup to make room for the challenge
    PushWhenIdle();
}

void ChallengePresenter::TutorialFinished()
{
    TutorialTiler::Instance()->OnTutorialFinished.Remove(this, &ChallengePresenter::TutorialFinished);
    PushWhenIdle();
}

void ChallengePresenter::PushWhenIdle()
{
    NavigationManager::Instance()->WhenIdle(WhileAlive(this, [this] { PushChallengeView(); }));
}

// Waits for a frame: what the player has chosen in the closed popup may open another popup, or leave this page.
void ChallengePresenter::OnModalHidden(ViewController&)
{
    NavigationManager::Instance()->OnModalHidden.Remove(this, &ChallengePresenter::OnModalHidden);
    CallLater(0, [this] { PushWhenIdle(); });
}

void ChallengePresenter::ShowView()
{
    Audio::Post("FRIEND_CHALLENGE_RECIEVED");
    m_friendChallengeView->ReceivedChallenge(*GetComponent<ObserverHandler>()->GetActiveChallenge());
    NavigationManager::Instance()->Push(*m_friendChallengeViewController);
}
