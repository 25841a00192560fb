#pragma once

#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/friends/ChatMethods.h"
#include "services/friends/FriendsMethods.h"
#include "social/friends/FriendsBaseCell.h"

#include <memory>
#include <string>
#include <vector>

class ChatView;
class FriendCell;
class FriendChallenge;
class InviteFriendView;
class ObserverHandler;
class ScrollRectWithBounce;
class TextInputTW;
class ViewController;

// The friends page: search, invitations, friends who are online, recent opponents, and friends who are offline.
class FriendsView : public Component {
public:
    // Raised just before an invitation is sent.
    Event<const std::shared_ptr<TarnwickUser>&> OnFriendAdded;

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override { ShowCellsInSight(); }

private:
    using User = std::shared_ptr<TarnwickUser>;
    using Users = std::vector<User>;
    using Lists = FriendsMethods::FriendList;
    using CellType = FriendsBaseCell::FriendsCellType;
    using Statuses = std::vector<OstrelConnector::OnlineStatus>;
    using Rows = std::vector<TWFriendCell>; // what each row shows; a `FriendsBaseCell` is the row on the screen
    using Pool = std::vector<Ref<FriendsBaseCell>>;

    // ---- showing changes of friends, statuses and chats ----
    void FriendsListUpdated();
    void LoadRecentOpponents();
    void UpdateOnlineStatusOnCells(const Statuses& statuses);
    void UpdateUnreadCounts();

    // ---- rows and cells ----
    void Rebuild() { UpdateFriendCells(m_mapedFriendListWithStatus, m_recentOppList); }
    void UpdateFriendCells(const Lists& lists, const Users& recent);
    // Returns the rows to show, in their order. Also stores the shown users in `m_mapedFriendListWithStatus` and
    // `m_recentOppList`. Doesn't change `lists`, which may be the cache of `FriendsMethods`.
    Rows GetModifiedFriendsList(const Lists& lists, const Users& recent);
    void AddFriends(Rows& rows, CellType type) const; // `OnlineFriend`, or `Friend` for offline ones
    void AddRecentOpponents(Rows& rows);
    void AddInvitations(Rows& rows, Users& users, CellType type) const;
    static void AddHeader(Rows& rows, const char* key, TWFriendCell::StylingType styling);
    // Stores the statuses in the users. Returns true if the rows have to be sorted again, since a friend has come
    // online or gone offline, or has been online in the meantime. Other changes, such as in what a friend is doing, are
    // shown at once.
    bool MapStatusOnFriendList(const Users& friends, const Statuses& statuses);
    void AssignCells(const Rows& rows);
    bool CanKeepCell(const FriendsBaseCell& cell, const TWFriendCell& row);
    FriendsBaseCell& GetOrCreateCell(CellType type);
    Pool* PoolOf(CellType type); // null for `InviteFriends`, of which there is only one cell
    FriendCell* FindFriendCell(int64_t userId) const;
    void PositionChatCells(); // despite its name, places all cells of this page; also sets the length of the list
    void ShowCellsInSight();

    // ---- the search ----
    void OnFinishedEditingText(TextInputTW& field);
    void ShowFoundUser(const User& user, const std::string& typed);
    void ShowErrorsearchMessage(const char* key);
    void HideSearchError();
    void ResetInputField();

    // ---- buttons ----
    void OnClickCell(const User& user, CellType type, bool accept);
    void AddFriend(const User& user, AddFriendMethod method);
    void AnswereFriendShipInvite(const TarnwickUser& user, bool accept);
    void RemoveFriend(const User& user);
    void PlayGame(const User& user);
    void OnChatButtonClicked(const User& user);
    void OnNudgeButtonClicked(const User& user);
    bool HaveRowsJustMoved() const;
    bool IsBusy() const; // true while taps on the chat and nudge buttons are ignored

    Ref<SceneObject> m_scrollContent;
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<SceneObject> m_recentOppTemplate;
    Ref<SceneObject> m_headerTemplate;
    Ref<SceneObject> m_friendCellTemplate;
    Ref<SceneObject> m_inviteFriendsTemplate;
    Ref<TextInputTW> m_textInput;
    Ref<TextMesh> m_errorSearchText;
    Ref<SceneObject> m_searchSpinner;
    Ref<SceneObject> m_empty; // shown while there is nobody to list
    Ref<FriendChallenge> m_friendChallenge;
    Ref<ViewController> m_friendChallengeView;
    Ref<ViewController> m_friendsView; // the view of this page
    Ref<ViewController> m_chatViewController;
    Ref<ChatView> m_chatView;
    float m_topPadding = 40;   // above the first row
    float m_paddingAbove = 15; // above each row that isn't a header
    float m_paddingBelow = 0;  // below each header
    float m_headerPaddingAbove = 40;

    Ref<InviteFriendView> m_inviteFriendsCell;

    // Hidden cells that can be used again.
    Pool m_poolRecentOppCells;
    Pool m_poolFriendCells;
    Pool m_poolHeaderCell;

    Pool m_activeCells;        // one for each row, from top to bottom
    double m_lastMoveTime = 0; // when a cell was last moved

    Lists m_mapedFriendListWithStatus; // the users on the page, in their order there
    Users m_recentOppList;
    int32_t m_recentOppCount = 0; // how many recent opponents have a cell
    User m_searchedForFriend;     // the user that the last search has found
    std::string m_searchedName;   // what is being searched; empty if nothing is
    bool updateProfilePic = true; // looks for newer pictures only when the page is shown for the first time
    PUBLISH(FriendsView, Component, m_scrollContent, m_scrollView, m_recentOppTemplate, m_headerTemplate,
            m_friendCellTemplate, m_inviteFriendsTemplate, m_textInput, m_errorSearchText, m_searchSpinner, m_empty,
            m_friendChallenge, m_friendChallengeView, m_friendsView, m_chatViewController, m_chatView, m_topPadding,
            m_paddingAbove, m_paddingBelow, m_headerPaddingAbove)
};
