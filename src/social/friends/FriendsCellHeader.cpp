/*
 * Fills in a section's header. The row gives its title and styling; the height comes later through
 * `SetContentLength`, once the page has placed the rows below.
 */
#include "social/friends/FriendsCellHeader.h"

#include "platform/drawing/SlicedSprite.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"

REGISTER_COMPONENT(FriendsCellHeader)

void FriendsCellHeader::SetupCell(const TWFriendCell& row, bool updateProfilePic)
{
    constexpr float Alpha = 100 / 255.0f;

    // Still needed for the type and the user, by which the page matches and pools its cells.
    FriendsBaseCell::SetupCell(row, /*updateProfilePic=*/false); // a header has no picture
    m_header->SetText(row.m_messegeHeader);
    GetObject().SetName(row.m_messegeHeader);
    // Each case sets both sprite and colour, since a header that is used again may have had
    // another styling.
    switch (row.m_styling) {
    case TWFriendCell::StylingType::RecentOpponents:
        m_headerBackground->SetSprite("green_cell_header_alone_background");
        return m_background->SetColor(Color::Hex(0x026B73).WithAlpha(Alpha));
    case TWFriendCell::StylingType::Online:
        m_headerBackground->SetSprite("purple_cell_header_alone_background");
        return m_background->SetColor(Color::Hex(0x006DC6).WithAlpha(Alpha));
    case TWFriendCell::StylingType::Offline:
        m_headerBackground->SetSprite("grey_cell_header_alone_background");
        return m_background->SetColor(Color::Hex(0x38739F).WithAlpha(Alpha));
    }
}

// Makes the background as tall as the rows below the header.
void FriendsCellHeader::SetContentLength(float length)
{
    // Keeps the width. A length of 300 with margins of 20 gives a height of 320.
    m_background->SetDimensions({m_background->GetDimensions().x, length + m_margins});
}
