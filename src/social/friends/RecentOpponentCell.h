#pragma once

#include "social/friends/FriendsBaseCell.h"

class ClickableItem;

// Shows an opponent of the player's last matches, whom they can invite as a friend.
class RecentOpponentCell : public FriendsBaseCell {
public:
    void SetupCell(const TWFriendCell& row, bool updateProfilePic) override;

protected:
    void OnStart() override;

private:
    void CenterNames(); // centres the name and the tag together

    Ref<ClickableItem> m_invitesButton;
    Ref<TextMesh> m_tag;
    PUBLISH(RecentOpponentCell, FriendsBaseCell, m_invitesButton, m_tag)
};
