#pragma once

#include "platform/json/Record.h"
#include "platform/objects/Component.h"

#include <functional>
#include <memory>
#include <string>

class ProfileImage;
class TextMesh;
struct TWFriendCell;
struct TarnwickUser;

// A row of the friends page. It does nothing by itself: the page handles its buttons.
class FriendsBaseCell : public Component {
public:
    enum class FriendsCellType {
        RecentOpponent = 0,
        PendingInvite = 1, // the player has been invited
        SentInvites = 2,   // the player has invited
        OnlineFriend = 3,
        Friend = 4,    // offline
        AddFriend = 5, // a user that the player has searched for
        Header = 6,
        InviteFriends = 7, // the rewards for bringing friends to the game
    };
    using User = std::shared_ptr<TarnwickUser>;

    // With `updateProfilePic`, looks for a newer picture than the cached one.
    virtual void SetupCell(const TWFriendCell& row, bool updateProfilePic);
    // Tells a header how tall its section is. Other cells ignore this.
    virtual void SetContentLength(float length) {}

    FriendsCellType GetCellType() const { return m_type; }
    const User& GetUser() const { return m_user; }
    float GetHeight() const { return m_height; }
    float GetAnchorpointOffset() const { return m_anchorPointOffset; }

    // `accept` is false only if the player declines an invitation.
    std::function<void(const User& user, FriendsCellType type, bool accept)> OnCellButtonsClicked;

protected:
    void Click(bool accept = true) const
    {
        // Passes a copy of `m_user`, since the handler may give this cell to another user.
        if (OnCellButtonsClicked) OnCellButtonsClicked(User(m_user), m_type, accept);
    }
    void Decline() const { Click(false); }

    Ref<ProfileImage> m_profieImage; // optional
    Ref<TextMesh> m_username;        // optional
    float m_height = 150;
    float m_anchorPointOffset = 0; // from the cell's upper edge down to its origin
    User m_user;
    FriendsCellType m_type = FriendsCellType::RecentOpponent;
    PUBLISH(FriendsBaseCell, Component, m_profieImage, m_username, m_height, m_anchorPointOffset)
};

// What a row of the friends page shows. Despite its name, this is plain data: a `FriendsBaseCell` shows it.
struct TWFriendCell {
    // The colours of a section's header. A friend's row is blue with `Online`, and grey with any other styling.
    enum class StylingType { RecentOpponents = 0, Online = 1, Offline = 2 };

    FriendsBaseCell::FriendsCellType m_cellType = FriendsBaseCell::FriendsCellType::Header;
    FriendsBaseCell::User m_user; // none for headers and the invitation to the game
    StylingType m_styling = StylingType::RecentOpponents;
    std::string m_messegeHeader; // the text of a header, in capitals
};
