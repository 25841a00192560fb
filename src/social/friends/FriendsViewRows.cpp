#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/text/Text.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/UserMethods.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/GameConfigMethods.h"
#include "social/friends/FriendCell.h"
#include "social/friends/FriendsView.h"
#include "social/invitations/InviteFriendView.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

using StylingType = TWFriendCell::StylingType;

namespace {

constexpr size_t MostRecentOpponents = 3;
constexpr float RecentOpponentSpacing = 237; // from the middle of one to the middle of the next
constexpr float SearchErrorHeight = 100;

std::string NameAndTag(const std::shared_ptr<TarnwickUser>& user)
{
    return user->GetUsernameTruncated() + user->GetTag();
}

// Friends who are online come first, sorted by name, then the others, sorted by when they were last seen.
bool ComesBefore(const std::shared_ptr<TarnwickUser>& a, const std::shared_ptr<TarnwickUser>& b)
{
    if (a->online != b->online) return a->online;
    if (!a->online && a->timeSinceLastSeen != b->timeSinceLastSeen) return a->timeSinceLastSeen < b->timeSinceLastSeen;
    return NameAndTag(a) < NameAndTag(b);
}

bool IsInviteFriendsVisible()
{
    const GameConfig& config = GameConfigMethods::GetGameConfig();
    return config.inviteFriendsVisible || (BuildEnvironment::IsForAmazon() && config.amazonInviteFriendsVisible);
}

} // namespace

void FriendsView::UpdateFriendCells(const Lists& lists, const Users& recent)
{
    if (!lists) return;
    const Rows rows = GetModifiedFriendsList(lists, recent);
    AssignCells(rows);
    // `updateProfilePic` is true until the page has been shown once: the cells then look for newer pictures.
    for (size_t i = 0; i < rows.size(); ++i)
        m_activeCells[i]->SetupCell(rows[i], updateProfilePic);
    PositionChatCells();
    m_scrollView->SetEnabled(!rows.empty());
    m_empty->SetActive(std::ranges::all_of(rows, [](const TWFriendCell& row) { return !row.m_user; }));
}

// ---- rows ----

FriendsView::Rows FriendsView::GetModifiedFriendsList(const Lists& lists, const Users& recent)
{
    const auto shown = std::make_shared<CacheableTWFriendshipList>(*lists); // a copy
    const auto player = UserMethods::Player();
    std::erase_if(shown->users, [&](const User& user) {
        return !FriendsHelper::PlaysThisGame(*user) || (player && user->userId == player->userId);
    });
    m_recentOppList = recent;
    std::erase_if(m_recentOppList,
                  [&](const User& user) { return FriendsHelper::IsUserInFriendLists(lists.get(), *user); });
    m_mapedFriendListWithStatus = shown;

    Rows rows;
    // The styling `Online` makes the row blue.
    if (m_searchedForFriend) rows.push_back({CellType::AddFriend, m_searchedForFriend, StylingType::Online});
    if (IsInviteFriendsVisible()) rows.push_back({CellType::InviteFriends});
    AddInvitations(rows, shown->pendingFriendshipRequestsReceived, CellType::PendingInvite);
    // The result of `MapStatusOnFriendList` doesn't matter here: the friends are sorted in any case.
    const ObserverHandler* observer = ObserverHandler::Instance();
    if (observer && observer->GetOnlineStatus()) MapStatusOnFriendList(shown->users, *observer->GetOnlineStatus());
    std::ranges::sort(shown->users, ComesBefore);
    AddFriends(rows, CellType::OnlineFriend);
    AddRecentOpponents(rows);
    AddFriends(rows, CellType::Friend);
    if (!shown->pendingFriendshipRequestsSent.empty())
        AddHeader(rows, "ui.friend_view.sent_Invite.description.header", StylingType::Offline);
    AddInvitations(rows, shown->pendingFriendshipRequestsSent, CellType::SentInvites);
    return rows;
}

void FriendsView::AddHeader(Rows& rows, const char* key, StylingType styling)
{
    rows.push_back({CellType::Header, nullptr, styling, ToUpperCase(Text(key))});
}

void FriendsView::AddInvitations(Rows& rows, Users& users, CellType type) const
{
    std::ranges::sort(users, {}, NameAndTag);
    for (const User& user : users)
        rows.push_back({type, user});
}

void FriendsView::AddFriends(Rows& rows, CellType type) const
{
    const bool online = type == CellType::OnlineFriend;
    bool isFirst = true;
    for (const User& user : m_mapedFriendListWithStatus->users) {
        if (user->online != online) continue;
        if (std::exchange(isFirst, false))
            AddHeader(rows, online ? "ui.friends_view.online_friends.title" : "ui.friends_view.offline_friends.title",
                      online ? StylingType::Online : StylingType::Offline);
        // A friend's row is blue with `Online`, and grey with any other styling.
        rows.push_back({type, user, online ? StylingType::Online : StylingType::RecentOpponents});
    }
}

void FriendsView::AddRecentOpponents(Rows& rows)
{
    const size_t count = std::min(m_recentOppList.size(), MostRecentOpponents);
    m_recentOppCount = static_cast<int32_t>(count);
    if (count == 0) return;
    AddHeader(rows, "ui.friends_view.recent_opponent.title", StylingType::RecentOpponents);
    for (size_t i = 0; i < count; ++i)
        rows.push_back({CellType::RecentOpponent, m_recentOppList[i]});
}

bool FriendsView::MapStatusOnFriendList(const Users& friends, const Statuses& statuses)
{
    std::unordered_map<int64_t, TarnwickUser*> byId;
    for (const User& user : friends)
        byId.emplace(user->userId, user.get());
    bool needsSorting = false;
    for (const OstrelConnector::OnlineStatus& status : statuses) {
        const auto found = byId.find(status.userId);
        if (found == byId.end()) continue;
        TarnwickUser& user = *found->second;
        const auto activity = static_cast<OnlineApplicationActivity>(status.applicationActivityId);
        // A friend who was last seen more recently than before has been online in between.
        const bool staysInOrder = user.online == status.online && user.timeSinceLastSeen <= status.timeSinceLastSeen;
        user.online = status.online;
        user.applicationActivityId = activity;
        user.timeSinceLastSeen = status.timeSinceLastSeen;
        needsSorting |= !staysInOrder;
        if (staysInOrder)
            if (FriendCell* cell = FindFriendCell(user.userId)) cell->UpdateStatus(user.online, activity);
    }
    return needsSorting;
}

// ---- cells ----

// Sets `m_activeCells`. A user who is still shown keeps their cell, since a finger may be on one of its buttons. The
// other cells are hidden before they are used again, which ends any press on them.
void FriendsView::AssignCells(const Rows& rows)
{
    std::deque<Ref<FriendsBaseCell>> leftOver(m_activeCells.begin(), m_activeCells.end());
    m_activeCells.clear();
    for (const TWFriendCell& row : rows) {
        const auto kept = std::ranges::find_if(leftOver, [&](const auto& cell) { return CanKeepCell(*cell, row); });
        m_activeCells.push_back(kept == leftOver.end() ? nullptr : *kept);
        if (kept != leftOver.end()) leftOver.erase(kept);
    }
    for (const Ref<FriendsBaseCell>& cell : leftOver) {
        cell->GetObject().SetActive(false);
        if (Pool* pool = PoolOf(cell->GetCellType())) pool->push_back(cell);
    }
    for (size_t i = 0; i < rows.size(); ++i)
        if (!m_activeCells[i]) m_activeCells[i] = GetOrCreateCell(rows[i].m_cellType);
}

bool FriendsView::CanKeepCell(const FriendsBaseCell& cell, const TWFriendCell& row)
{
    // All cells of a pool have the same template, and can show the same types of rows.
    if (PoolOf(cell.GetCellType()) != PoolOf(row.m_cellType)) return false;
    const User& user = cell.GetUser(); // null for headers, which are all alike
    return user && row.m_user ? FriendsMethods::IsSame(*user, *row.m_user) : user == row.m_user;
}

FriendsView::Pool* FriendsView::PoolOf(CellType type)
{
    return type == CellType::RecentOpponent  ? &m_poolRecentOppCells
           : type == CellType::Header        ? &m_poolHeaderCell
           : type == CellType::InviteFriends ? nullptr
                                             : &m_poolFriendCells;
}

FriendsBaseCell& FriendsView::GetOrCreateCell(CellType type)
{
    if (type == CellType::InviteFriends) {
        if (!m_inviteFriendsCell) {
            SceneObject& object = SceneObject::Instantiate(*m_inviteFriendsTemplate, m_scrollContent.Get());
            m_inviteFriendsCell = object.GetComponent<InviteFriendView>();
        }
        return *m_inviteFriendsCell;
    }
    Pool& pool = *PoolOf(type);
    if (!pool.empty()) {
        const Ref<FriendsBaseCell> cell = pool.back();
        pool.pop_back();
        return *cell;
    }
    const Ref<SceneObject>& original = type == CellType::RecentOpponent ? m_recentOppTemplate
                                       : type == CellType::Header       ? m_headerTemplate
                                                                        : m_friendCellTemplate;
    FriendsBaseCell& cell = *SceneObject::Instantiate(*original, m_scrollContent.Get()).GetComponent<FriendsBaseCell>();
    cell.OnCellButtonsClicked = [this](const User& user, CellType clicked, bool accept) {
        OnClickCell(user, clicked, accept);
    };
    if (auto* friendCell = dynamic_cast<FriendCell*>(&cell)) {
        friendCell->OnChatButtonClicked = [this](const User& user) { OnChatButtonClicked(user); };
        friendCell->OnNudgeButtonClicked = [this](const User& user) { OnNudgeButtonClicked(user); };
    }
    return cell;
}

FriendCell* FriendsView::FindFriendCell(int64_t userId) const
{
    for (const Ref<FriendsBaseCell>& cell : m_activeCells)
        if ((cell->GetCellType() == CellType::OnlineFriend || cell->GetCellType() == CellType::Friend) &&
            cell->GetUser()->userId == userId)
            return static_cast<FriendCell*>(cell.Get());
    return nullptr;
}

// Places the cells of this page below each other, only the recent opponents side by side. `y` is the distance from the
// top of the list. A header's origin is at its lower edge, the origin of most other cells in their middle.
void FriendsView::PositionChatCells()
{
    float y = m_topPadding + (m_errorSearchText->GetObject().IsActiveSelf() ? SearchErrorHeight : 0);
    FriendsBaseCell* header = nullptr;
    float headerY = 0;
    int32_t opponent = 0; // how many recent opponents have been placed
    const auto moveTo = [this](FriendsBaseCell& cell, float x, float distanceFromTop) {
        const Vector3 position(x, -distanceFromTop, 0);
        // For a moment after a move, the page ignores taps.
        if (cell.GetTransform().GetLocalPosition() != position) m_lastMoveTime = Time::Now();
        cell.GetTransform().SetLocalPosition(position);
    };
    for (const Ref<FriendsBaseCell>& cell : m_activeCells) {
        const float height = cell->GetHeight();
        switch (cell->GetCellType()) {
        case CellType::RecentOpponent:
            if (opponent == 0) y += m_paddingAbove + height / 2;
            moveTo(*cell,
                   RecentOpponentSpacing *
                       (static_cast<float>(opponent) - static_cast<float>(m_recentOppCount - 1) / 2),
                   y);
            if (++opponent == m_recentOppCount) y += height / 2;
            break;
        case CellType::InviteFriends:
            y += m_headerPaddingAbove + cell->GetAnchorpointOffset();
            moveTo(*cell, 0, y);
            y += height - cell->GetAnchorpointOffset();
            break;
        case CellType::Header:
            if (header) header->SetContentLength(y - headerY); // the section above ends here
            y += m_headerPaddingAbove + height;
            moveTo(*cell, 0, y);
            header = cell.Get();
            headerY = y;
            y += m_paddingBelow;
            break;
        case CellType::AddFriend:
            y += (m_headerPaddingAbove + height) / 2;
            moveTo(*cell, 0, y);
            y += height / 2;
            break;
        default:
            y += m_paddingAbove + height / 2;
            moveTo(*cell, 0, y);
            y += height / 2;
        }
    }
    if (header) header->SetContentLength(y - headerY);
    m_scrollView->SetContentLength(std::max(y, m_scrollView->GetVisibleAreaLength()));
    ShowCellsInSight();
}

// Hides the cells out of sight, which would cost as much time as the others. Headers always stay, since their
// background covers their whole section. Checks a full height above and below each cell's origin, wherever that lies.
void FriendsView::ShowCellsInSight()
{
    const float top = m_scrollContent->GetTransform().GetLocalPosition().y;
    const float bottom = top + m_scrollView->GetVisibleAreaLength();
    for (const Ref<FriendsBaseCell>& cell : m_activeCells) {
        const float y = -cell->GetTransform().GetLocalPosition().y;
        const bool isInSight =
            cell->GetCellType() == CellType::Header || (y + cell->GetHeight() > top && y - cell->GetHeight() < bottom);
        if (cell->GetObject().IsActiveSelf() != isInSight) cell->GetObject().SetActive(isInSight);
    }
}
