#pragma once

#include "platform/objects/Component.h"

#include <vector>

class FriendChallenge;
class ViewController;
namespace OstrelRTP {
struct Challenge;
}

// Shows a challenge as soon as whatever the player is doing allows it.
class ChallengePresenter : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnChallenged(const OstrelRTP::Challenge& challenge);
    void OnWithdrawn();
    void PushChallengeView();
    void TutorialFinished();
    void PushWhenIdle();
    void OnModalHidden(ViewController& view);
    void ShowView();

    Ref<FriendChallenge> m_friendChallengeView;
    Ref<ViewController> m_friendChallengeViewController;
    // Views that a challenge must not cover, such as rewards, purchases, the search for an opponent, and text fields.
    std::vector<Ref<ViewController>> m_viewsToNotPushInviteOn;
    PUBLISH(ChallengePresenter, Component, m_friendChallengeView, m_friendChallengeViewController,
            m_viewsToNotPushInviteOn)
};
