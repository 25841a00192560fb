/*
 * Shows an opponent's shortened name and tag side by side, and passes clicks on the invite button
 * to Click(). SetupCell sets both texts before it calls CenterNames, which has to measure them.
 */
#include "social/friends/RecentOpponentCell.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/Transform.h"
#include "platform/touch/ClickableItem.h"
#include "services/player/TarnwickUser.h"

REGISTER_COMPONENT(RecentOpponentCell)

void RecentOpponentCell::OnStart()
{
    m_invitesButton->OnClick.Add(this, [this] { Click(); });
}

void RecentOpponentCell::SetupCell(const TWFriendCell& row, bool updateProfilePic)
{
    // Whatever the caller wants: the cached picture is good enough.
    FriendsBaseCell::SetupCell(row, /*updateProfilePic=*/false);
    m_username->SetText(m_user->GetUsernameTruncated());
    m_tag->SetText(m_user->GetTag());
    CenterNames();
}

void RecentOpponentCell::CenterNames()
{
    constexpr float Gap = 6;
    const float name = m_username->GetEstimatedBounds().Width();
    // With a name 100 wide and a tag 40 wide, left is -(100 + 6 + 40) / 2 = -73 and the tag goes
    // to 33.
    const float left = -(name + Gap + m_tag->GetEstimatedBounds().Width()) / 2;
    m_username->GetTransform().SetLocalPosition({left, 0, 0});
    m_tag->GetTransform().SetLocalPosition({left + name + Gap, 0, 0});
}
