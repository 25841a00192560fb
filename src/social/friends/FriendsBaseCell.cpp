/*
 * Copies a row's user and type into the cell, where the page and the button clicks read them, then
 * loads the picture if possible.
 */
#include "social/friends/FriendsBaseCell.h"

#include "platform/drawing/TextMesh.h"
#include "profile/ProfileImage.h"

REGISTER_COMPONENT(FriendsBaseCell)

void FriendsBaseCell::SetupCell(const TWFriendCell& row, bool updateProfilePic)
{
    m_user = row.m_user;
    m_type = row.m_cellType;
    if (!m_user || !m_profieImage) return;
    if (updateProfilePic)
        m_profieImage->SetProfileImage(m_user); // also looks for a newer picture
    else
        m_profieImage->SetProfileImageDontUpdateIfCached(m_user);
}
