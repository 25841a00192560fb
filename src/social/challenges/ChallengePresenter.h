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
    void TutorialFinished();
    void OnModalHidden(ViewController& view);
    // Calls `PushChallengeView` once the navigation is idle.
    void PushWhenIdle();
    // Calls `ShowView`, or tries again as soon as that may be possible. Does nothing if the challenge was withdrawn, or
    // if its popup is already open.
    void PushChallengeView();
    void ShowView(); // at once

    Ref<FriendChallenge> m_friendChallengeView;
    Ref<ViewController> m_friendChallengeViewController;
    // Views that a challenge must not cover, such as rewards, purchases, the search for an opponent, and text fields.
    std::vector<Ref<ViewController>> m_viewsToNotPushInviteOn;
    PUBLISH(ChallengePresenter, Component, m_friendChallengeView, m_friendChallengeViewController,
            m_viewsToNotPushInviteOn)
};
