#pragma once

#include "social/friends/FriendsBaseCell.h"

class SlicedSprite;

// The header of a section: its title, and the background of the whole section.
class FriendsCellHeader : public FriendsBaseCell {
public:
    void SetupCell(const TWFriendCell& row, bool updateProfilePic) override;
    void SetContentLength(float length) override;

private:
    Ref<TextMesh> m_header;
    Ref<SlicedSprite> m_headerBackground;
    Ref<SlicedSprite> m_background; // of the section
    float m_margins = 0;            // how much taller the background is than the section's rows
    PUBLISH(FriendsCellHeader, FriendsBaseCell, m_header, m_headerBackground, m_background, m_margins)
};
