#pragma once

#include "social/friends/FriendsBaseCell.h"

class SlicedSprite;

// The title of a section, and the plate on which the section lies.
class FriendsCellHeader : public FriendsBaseCell {
public:
    void SetupCell(const TWFriendCell& row, bool updateProfilePic) override;
    void SetContentLength(float length) override;

private:
    Ref<TextMesh> m_header;
    Ref<SlicedSprite> m_headerBackground;
    Ref<SlicedSprite> m_background; // the plate
    float m_margins = 0;            // by which the plate is longer than the rows
    PUBLISH(FriendsCellHeader, FriendsBaseCell, m_header, m_headerBackground, m_background, m_margins)
};
