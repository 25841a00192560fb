#include "social/invitations/InviteFriendsPopup.h"

#include "platform/objects/SceneObject.h"
#include "platform/objects/WorldValue.h"
#include "services/commerce/CommerceMethods.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "social/invitations/InviteFriendView.h"
#include "ui/navigation/ViewController.h"

REGISTER_COMPONENT(InviteFriendsPopup)

namespace {

const WorldValue<bool> s_alreadyShown; // outlives the menus, which are loaded again after each match

} // namespace

void InviteFriendsPopup::OnWake() { m_viewController->OnWillShow.Add(this, &InviteFriendsPopup::OnWillShow); }

// Returns whether to show the popup: there is a reward to claim, and the popup hasn't been shown yet.
bool InviteFriendsPopup::IsInviteFriendsValid() const
{
    if (*s_alreadyShown || !GameConfigMethods::GetGameConfig().inviteFriendsVisible ||
        CommerceMethods::GetAllInviteFriendBundles().empty())
        return false;
    const TWUserState& state = UserMethods::PlayerState();
    return state.totalFriendRewardsClaimed < state.totalFriendsRecruited;
}

void InviteFriendsPopup::OnWillShow()
{
    if (!m_inviteView)
        m_inviteView = SceneObject::Instantiate(*m_inviteFriendsViewTemplate, &m_contentTransform->GetObject())
                           .GetComponent<InviteFriendView>();
    *s_alreadyShown = true;
    m_inviteView->SetupForClaim(*m_viewController);
}
