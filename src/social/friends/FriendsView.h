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

// The friends page: search, invitations, friends who are online, recent opponents, and friends who are away.
class FriendsView : public Component {
public:
    // Before the invitation is sent.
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
    using Rows = std::vector<TWFriendCell>;
    using Pool = std::vector<Ref<FriendsBaseCell>>;

    // ---- what has changed ----
    void FriendsListUpdated();
    void LoadRecentOpponents();
    void UpdateOnlineStatusOnCells(const Statuses& statuses);
    void CheckChats();

    // ---- rows and cells ----
    void Rebuild() { UpdateFriendCells(m_mapedFriendListWithStatus, m_recentOppList); }
    void UpdateFriendCells(const Lists& lists, const Users& recent);
    Rows GetModifiedFriendsList(const Lists& lists, const Users& recent);
    void AddFriends(Rows& rows, bool online) const;
    void AddRecentOpponents(Rows& rows);
    void AddInvitations(Rows& rows, Users& users, CellType type) const;
    static void AddHeader(Rows& rows, const char* key, TWFriendCell::StylingType styling);
    bool MapStatusOnFriendList(const Users& friends, const Statuses& statuses);
    void GiveCells(const Rows& rows);
    bool Shows(const FriendsBaseCell& cell, const TWFriendCell& row);
    FriendsBaseCell& GetCell(CellType type);
    Pool* PoolOf(CellType type);
    FriendCell* FindFriendCell(int64_t userId) const;
    void PositionChatCells();
    void ShowCellsInSight();

    // ---- the search ----
    void OnFinishedEditingText(TextInputTW& field);
    void ShowFound(const User& user, const std::string& typed);
    void ShowErrorsearchMessage(const char* key);
    void HideSearchError();
    void ResetInputField();

    // ---- buttons ----
    void OnClickCell(const User& user, CellType type, bool flag);
    void AddFriend(const User& user, AddFriendMethod method);
    void AnswereFriendShipInvite(const TarnwickUser& user, bool accept);
    void RemoveFriend(const User& user);
    void PlayGame(const User& user);
    void OnChatButtonClicked(const User& user);
    void OnNudgeButtonClicked(const User& user);
    bool HasJustMoved() const;
    bool IsBusy() const;

    Ref<SceneObject> m_scrollContent;
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<SceneObject> m_recentOppTemplate;
    Ref<SceneObject> m_headerTemplate;
    Ref<SceneObject> m_friendCellTemplate;
    Ref<SceneObject> m_inviteFriendsTemplate;
    Ref<TextInputTW> m_textInput;
    Ref<TextMesh> m_errorSearchText;
    Ref<SceneObject> m_searchSpinner;
    Ref<SceneObject> m_empty; // while there is nobody
    Ref<FriendChallenge> m_friendChallenge;
    Ref<ViewController> m_friendChallengeView;
    Ref<ViewController> m_friendsView; // this page's own
    Ref<ViewController> m_chatViewController;
    Ref<ChatView> m_chatView;
    float m_topPadding = 40;
    float m_paddingAbove = 15;
    float m_paddingBelow = 0; // a header
    float m_headerPaddingAbove = 40;

    Ref<InviteFriendView> m_inviteFriendsCell;
    Pool m_poolRecentOppCells; // hidden, for the next list
    Pool m_poolFriendCells;
    Pool m_poolHeaderCell;
    Pool m_activeCells;                // in the order of the page
    double m_movedAt = 0;              // when one of them got another place
    Lists m_mapedFriendListWithStatus; // as shown
    Users m_recentOppList;
    int32_t m_recentOppCount = 0;
    User m_searchedForFriend;
    std::string m_searchedName;   // empty unless an answer is awaited
    bool updateProfilePic = true; // once is enough
    PUBLISH(FriendsView, Component, m_scrollContent, m_scrollView, m_recentOppTemplate, m_headerTemplate,
            m_friendCellTemplate, m_inviteFriendsTemplate, m_textInput, m_errorSearchText, m_searchSpinner, m_empty,
            m_friendChallenge, m_friendChallengeView, m_friendsView, m_chatViewController, m_chatView, m_topPadding,
            m_paddingAbove, m_paddingBelow, m_headerPaddingAbove)
};
