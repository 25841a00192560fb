/*
 * Reacts to taps on the cells of the friends page. `OnClickCell` chooses the action by the cell's
 * type, while the chat and nudge buttons have their own handlers. Inviting, answering and removing
 * take the lists that `FriendsMethods` returns and pass them to `UpdateFriendCells`, which builds
 * the rows again. As this can move rows, taps are first checked against `m_lastMoveTime`. Removing
 * and nudging also wait for the player to confirm.
 */
#include "menus/MenuScroller.h"
#include "platform/files/Preferences.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/CommonHelper.h"
#include "social/challenges/FriendChallenge.h"
#include "social/chat/ChatView.h"
#include "social/friends/FriendCell.h"
#include "social/friends/FriendsView.h"
#include "ui/alerts/Alert.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"

namespace {

// Asks the player to confirm something. A tap beside the alert closes it, like "no". The description is the key of a
// text with a placeholder for the user's name.
void Confirm(const TarnwickUser& user, const char* title, const char* description, std::function<void()> onConfirmed)
{
    // The callback owns `onConfirmed`, since the answer may come after this method has returned.
    Alert::Instance()->ShowYesNoAlert(Text(title), Text(description, user.GetUsernameTruncated()),
                                      /*shadeDismissal=*/true,
                                      [onConfirmed = std::move(onConfirmed)](Alert::AlertButtonType answer) {
                                          if (answer == Alert::AlertButtonType::Primary) onConfirmed();
                                      });
}

} // namespace

void FriendsView::OnClickCell(const User& user, CellType type, bool accept)
{
    if (HaveRowsJustMoved()) return;
    switch (type) {
    case CellType::RecentOpponent:
        // Must come before `AddFriend`, which builds the new rows from `m_recentOppList`.
        FriendsMethods::RemoveUserFromRecentOpponent(*user);
        m_recentOppList = FriendsMethods::GetCachedRecentOpponent()->user;
        return AddFriend(user, AddFriendMethod::RecentOpponent);
    // Only this case uses `accept`.
    case CellType::PendingInvite:
        return AnswereFriendShipInvite(*user, accept);
    case CellType::SentInvites:
        return RemoveFriend(user); // withdraws the invitation
    case CellType::OnlineFriend:
    case CellType::Friend:
        return PlayGame(user);
    case CellType::AddFriend:
        return AddFriend(user, AddFriendMethod::Search);
    case CellType::Header:
    case CellType::InviteFriends:
        return;
    }
}

void FriendsView::AddFriend(const User& user, AddFriendMethod method)
{
    if (FriendsHelper::IsUserInFriendLists(m_mapedFriendListWithStatus.get(), *user))
        return Alert::Instance()->ShowSimpleError(
            Text("alert.friends.already_friend.title"),
            Text("alert.friends.already_friend.description", user->GetUsernameTruncated()), /*shadeDismissal=*/false);
    OnFriendAdded(user); // an event: the player invites this user
    // The returned lists already contain the invitation.
    const Lists lists = FriendsMethods::InviteFriendToFriendship(user);
    AnalyticsManager::TrackAddFriend(method, user->userId);
    HideSearchError();
    // Cleared before the rebuild, which would otherwise list the found user at the top again.
    m_searchedForFriend = nullptr;
    UpdateFriendCells(lists, m_recentOppList);
}

void FriendsView::AnswereFriendShipInvite(const TarnwickUser& user, bool accept)
{
    const int64_t id = user.userId;
    Lists lists;
    if (accept) {
        lists = FriendsMethods::AcceptFriendshipInvite(id);
        ChatMethods::RequestSendFriendGameStats(id); // despite its name, only begins their chat
    } else {
        lists = FriendsMethods::DeclineFriendshipInvite(id);
    }
    // With null lists this does nothing, and the rows stay as they are.
    UpdateFriendCells(lists, m_recentOppList);
    if (ObserverHandler* observer = ObserverHandler::Instance()) observer->CheckOnlineStatuses();
}

void FriendsView::RemoveFriend(const User& user)
{
    // Captures `user` by value to keep it alive until the answer. `m_recentOppList` is read only
    // then, so the rows show the opponents known at that time.
    Confirm(*user, "alert.remove_friend_title", "alert.remove_friend_description", WhileAlive(this, [this, user] {
        UpdateFriendCells(FriendsMethods::RequestTerminateFriendship(*user), m_recentOppList);
    }));
}

void FriendsView::PlayGame(const User& user)
{
    NavigationManager& navigation = *NavigationManager::Instance();
    // Without this check, a second tap during the transition, or with the challenge already open,
    // would send another challenge.
    if (navigation.IsRunningViewAction() || navigation.CurrentView() == m_friendChallengeView.Get()) return;
    m_friendChallenge->SendChallenge(user);
    navigation.Push(*m_friendChallengeView);
}

// After the rows have moved, taps are ignored for a moment: the player may have meant the row that was there before.
bool FriendsView::HaveRowsJustMoved() const
{
    constexpr double ReactionTime = 0.4;
    // After a move at 10.0, taps count again from about 10.4. `PositionChatCells` sets the time
    // only if a cell's position really changes, so a rebuild that moves nothing blocks no taps.
    return Time::Now() < m_lastMoveTime + ReactionTime;
}

bool FriendsView::IsBusy() const
{
    const NavigationManager& navigation = *NavigationManager::Instance();
    // Stricter than the check in `OnClickCell`: scrolling, a running transition or another view on
    // top also make the buttons ignore a tap.
    return HaveRowsJustMoved() || MenuScroller::Instance()->IsScolling() || m_scrollView->HasBeenScolling() ||
           navigation.IsRunningViewAction() || navigation.CurrentView() != m_friendsView.Get();
}

void FriendsView::OnChatButtonClicked(const User& user)
{
    if (IsBusy()) return;
    // "Stripped" is a thread without its messages, which the chat view loads.
    if (const auto thread = ChatHelper::GetStrippedChatThreadWithMember(user->userId))
        m_chatView->SetupView(user, *thread);
    else
        m_chatView->SetUpChatViewWithoutChat(user);
    // The chat view is shared by all friends, so it is set up for this user before it is pushed.
    Audio::Post("OPEN_CHAT_WINDOW");
    NavigationManager::Instance()->Push(*m_chatViewController);
}

void FriendsView::OnNudgeButtonClicked(const User& user)
{
    if (IsBusy()) return;
    Confirm(*user, "ui.nudge.alert.title", "ui.nudge.alert.description", WhileAlive(this, [this, user] {
        ChatMethods::RequestSendNudge(user->userId);
        Preferences::Current().Set("nudge_timestamp_" + std::to_string(user->userId),
                                   std::to_string(CommonHelper::GetCurrentServerTicks()));
        // Looks the cell up only now, since the rows may have changed while the alert was open.
        // Finds none if the friend is no longer listed.
        if (FriendCell* cell = FindFriendCell(user->userId)) cell->DisableNudgeButton();
    }));
}
