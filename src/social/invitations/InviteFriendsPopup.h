#pragma once

#include "platform/objects/Component.h"

class InviteFriendView;
class SceneObject;
class ViewController;

// Tells the player that invited friends have joined the game, and lets them claim the rewards. Is shown only once until
// the game is closed.
class InviteFriendsPopup : public Component {
public:
    bool IsInviteFriendsValid() const; // whether the popup should be shown

protected:
    void OnWake() override;

private:
    void OnWillShow();

    Ref<ViewController> m_viewController;
    Ref<SceneObject> m_inviteFriendsViewTemplate;
    Ref<Transform> m_contentTransform;
    Ref<InviteFriendView> m_inviteView;
    PUBLISH(InviteFriendsPopup, Component, m_viewController, m_inviteFriendsViewTemplate, m_contentTransform)
};
