#pragma once

#include "platform/objects/Component.h"

class InviteFriendView;
class SceneObject;
class ViewController;

// Tells that friends have come to the game, and lets the player claim the rewards. At most once per run of the game.
class InviteFriendsPopup : public Component {
public:
    bool IsInviteFriendsValid() const;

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
