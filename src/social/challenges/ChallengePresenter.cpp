#include "social/challenges/ChallengePresenter.h"

#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "services/friends/ObserverHandler.h"
#include "social/challenges/FriendChallenge.h"
#include "ui/navigation/NavigationManager.h"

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

// One that hasn't been shown yet has never been.
void ChallengePresenter::OnWithdrawn()
{
    if (NavigationManager::Instance()->HasViewControllerInStack(*m_friendChallengeViewController))
        m_friendChallengeView->OpponentDeclinedAlert();
}

void ChallengePresenter::PushChallengeView()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    if (navigation.IsRunningViewAction()) return WaitForPopups();
    ViewController* top = navigation.CurrentView();
    if (!top || top == m_friendChallengeViewController.Get()) return;
    const bool mayNotBeLeft =
        std::ranges::any_of(m_viewsToNotPushInviteOn, [&](const auto& view) { return view == top; });
    if (!top->isPopup) return ShowView();
    WaitForPopups();
    if (!mayNotBeLeft) navigation.Pop();
}

void ChallengePresenter::WaitForPopups()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.OnModalShown.Remove(this, &ChallengePresenter::ViewFinishedAnimating);
    navigation.OnModalHidden.Remove(this, &ChallengePresenter::ViewFinishedAnimating);
    navigation.OnModalShown.Add(this, &ChallengePresenter::ViewFinishedAnimating);
    navigation.OnModalHidden.Add(this, &ChallengePresenter::ViewFinishedAnimating);
}

void ChallengePresenter::ViewFinishedAnimating(ViewController&)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    navigation.OnModalShown.Remove(this, &ChallengePresenter::ViewFinishedAnimating);
    navigation.OnModalHidden.Remove(this, &ChallengePresenter::ViewFinishedAnimating);
    if (GetComponent<ObserverHandler>()->GetActiveChallenge())
        navigation.WhenIdle(WhileAlive(this, [this] { PushChallengeView(); }));
}

void ChallengePresenter::ShowView()
{
    const auto& challenge = GetComponent<ObserverHandler>()->GetActiveChallenge();
    if (!challenge) return;
    Audio::Post("FRIEND_CHALLENGE_RECIEVED");
    m_friendChallengeView->ReceivedChallenge(*challenge);
    NavigationManager::Instance()->Push(*m_friendChallengeViewController);
}
