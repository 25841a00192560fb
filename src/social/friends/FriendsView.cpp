#include "social/friends/FriendsView.h"

#include "platform/device/Device.h"
#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/UserMethods.h"
#include "social/friends/FriendCell.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/LanguageProvider.h"
#include "ui/texts/Text.h"

#include <algorithm>

REGISTER_COMPONENT(FriendsView)

using OstrelConnector::ServerError;
using SceneObjectExtensions::CustomActivate;

void FriendsView::OnStart()
{
    m_textInput->OnTextFinishedEditing.Add(this, &FriendsView::OnFinishedEditingText);
    LanguageProvider::Instance()->OnLanguageChanged.Add(this, [this] {
        ResetInputField();
        Rebuild();
    });
}

void FriendsView::OnEnable()
{
    m_scrollView->ScrollToTop();
    ResetInputField();
    m_searchedForFriend = nullptr;
    FriendsMethods::OnFriendsListUpdate().Add(this, &FriendsView::FriendsListUpdated);
    ChatMethods::OnChatOverviewListUpdated().Add(this, &FriendsView::UpdateUnreadCounts);
    ChatMethods::OnSingleChatThreadUpdated().Add(this, [this](const auto&) { UpdateUnreadCounts(); });
    if (ObserverHandler* observer = ObserverHandler::Instance())
        observer->OnOnlineStatusChanged.Add(this, &FriendsView::UpdateOnlineStatusOnCells);
    if (!UserMethods::LoggedIn()) return;

    FriendsMethods::RequestListFriends();
    LoadRecentOpponents();
    FriendsListUpdated();     // shows the cached lists until the answers come
    updateProfilePic = false; // from now on, cached pictures are good enough
}

void FriendsView::OnDisable()
{
    FriendsMethods::OnFriendsListUpdate().Remove(this, &FriendsView::FriendsListUpdated);
    ChatMethods::OnChatOverviewListUpdated().Remove(this, &FriendsView::UpdateUnreadCounts);
    ChatMethods::OnSingleChatThreadUpdated().Remove(this);
    if (ObserverHandler* observer = ObserverHandler::Instance())
        observer->OnOnlineStatusChanged.Remove(this, &FriendsView::UpdateOnlineStatusOnCells);
}

void FriendsView::FriendsListUpdated()
{
    Lists lists = FriendsMethods::GetCachedFriendList();
    // Even without a list, recent opponents can be invited.
    if (!lists) lists = std::make_shared<CacheableTWFriendshipList>();
    UpdateFriendCells(lists, FriendsMethods::GetCachedRecentOpponent()->user);
    if (ObserverHandler* observer = ObserverHandler::Instance()) observer->CheckOnlineStatuses();
}

// Loads the recent opponents who aren't in the lists of friends. Does so each time the page is shown, since a player
// may have changed their name, or deleted their account.
void FriendsView::LoadRecentOpponents()
{
    std::vector<std::string> ids;
    for (const std::string& id : UserMethods::PlayerState().RecentOpponents)
        if (std::ranges::find(ids, id) == ids.end() &&
            !FriendsHelper::IsUserInFriendLists(m_mapedFriendListWithStatus.get(), id))
            ids.push_back(id);
    if (ids.empty()) return;
    FriendsMethods::RequestRecentOpponent(ids, WhileAlive(this, [this](const auto& recent, const auto&) {
                                              if (IsActiveAndEnabled())
                                                  UpdateFriendCells(m_mapedFriendListWithStatus, recent->user);
                                          }));
}

void FriendsView::UpdateOnlineStatusOnCells(const Statuses& statuses)
{
    // `MapStatusOnFriendList` shows most changes by itself. If it returns true, the rows have to be sorted again.
    if (m_mapedFriendListWithStatus && MapStatusOnFriendList(m_mapedFriendListWithStatus->users, statuses)) Rebuild();
}

void FriendsView::UpdateUnreadCounts()
{
    // The player is reading the messages of an open chat: its row gets no badge for them.
    if (NavigationManager::Instance()->CurrentView() == m_chatViewController.Get()) return;
    for (const Ref<FriendsBaseCell>& cell : m_activeCells)
        if (cell->GetCellType() == CellType::OnlineFriend || cell->GetCellType() == CellType::Friend)
            static_cast<FriendCell&>(*cell).CheckChatThreadNotification();
}

// ---- the search ----

void FriendsView::OnFinishedEditingText(TextInputTW& field)
{
    const std::string typed = field.GetText();
    std::string name = typed;
    if (!m_searchedName.empty() || name.empty()) return; // a search is running, or there is nothing to search for
    if (name.find('#') == name.npos) return ShowErrorsearchMessage("ui.friends_view.missed_adding_tag");
    constexpr std::string_view EmptyTag = "#0000"; // shown behind the name of a user without a tag
    for (size_t offset = name.find(EmptyTag); offset != name.npos; offset = name.find(EmptyTag))
        name.erase(offset, EmptyTag.size());
    std::erase(name, ' ');
    if (name.empty()) return;
    // This text, which the login shows too, asks the player to try again.
    if (!Device::Current().IsNetworkReachable()) return ShowErrorsearchMessage("ui.login_view.unknown_error");

    CustomActivate(*m_searchSpinner, true);
    m_searchedName = name;
    FriendsMethods::FindFriend(name, WhileAlive(this, [this, name, typed](const User& user, const auto& error) {
                                   if (m_searchedName != name) return; // the search was reset meanwhile
                                   m_searchedName.clear();
                                   CustomActivate(*m_searchSpinner, false);
                                   // A `ServerError` is an answer, too, and means that nobody was found.
                                   const bool isUnanswered = error && !dynamic_cast<const ServerError*>(error.get());
                                   if (isUnanswered) return ShowErrorsearchMessage("ui.login_view.unknown_error");
                                   ShowFoundUser(user, typed);
                               }));
}

void FriendsView::ShowFoundUser(const User& user, const std::string& typed)
{
    if (!user || !FriendsHelper::PlaysThisGame(*user))
        return ShowErrorsearchMessage("ui.friends_view.did_not_find_friend");
    if (user->userId == UserMethods::Player()->userId)
        return ShowErrorsearchMessage("ui.friends_view.trying_to_add_self");
    const bool isTypingAnotherName = m_textInput->IsFocus() && m_textInput->GetText() != typed;
    if (isTypingAnotherName)
        HideSearchError();
    else
        ResetInputField();
    m_searchedForFriend = user;
    Rebuild();
}

void FriendsView::ShowErrorsearchMessage(const char* key)
{
    if (std::exchange(m_searchedForFriend, nullptr)) Rebuild();
    m_errorSearchText->SetText(Text(key));
    m_errorSearchText->GetObject().SetActive(true);
    PositionChatCells(); // makes room for the message above the rows
}

void FriendsView::HideSearchError() { m_errorSearchText->GetObject().SetActive(false); }

void FriendsView::ResetInputField()
{
    // The "display text" is the hint in the empty field.
    m_textInput->ShowDisplayText();
    m_textInput->SetText("");
    m_textInput->SetEmptyDisplayText(Text("ui.friends_view.search_for_friend"));
    HideSearchError();
    m_searchSpinner->SetActive(false);
    m_searchedName.clear();
}
