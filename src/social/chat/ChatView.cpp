#include "social/chat/ChatView.h"

#include "platform/drawing/TextMesh.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/WhileAlive.h"
#include "platform/sound/Audio.h"
#include "platform/text/Text.h"
#include "platform/touch/ClickableItem.h"
#include "platform/touch/Keyboard.h"
#include "profile/ProfileImage.h"
#include "services/friends/ChatHelper.h"
#include "services/friends/FriendsHelper.h"
#include "services/friends/FriendsMethods.h"
#include "services/friends/ObserverHandler.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "social/chat/ChatMessageCell.h"
#include "social/chat/ChatViewAnimations.h"
#include "ui/alerts/Alert.h"
#include "ui/input/TextInputTW.h"
#include "ui/navigation/NavigationManager.h"
#include "ui/scrolling/ScrollRectWithBounce.h"
#include "ui/texts/Text.h"
#include "ui/widgets/ButtonStateDisplay.h"

#include <algorithm>

REGISTER_COMPONENT(ChatView)

using OstrelConnector::CacheableChatThread;

void ChatView::OnStart()
{
    m_closeButton->OnClick.Add(this, &ChatView::OnClose);
    m_chatView->OnBackPressed.Add(this, &ChatView::OnClose);
    m_removeFriend->OnClick.Add(this, &ChatView::OnRemoveFriend);
    // While the player types, the press of the button already sends the message. The click that follows finds an empty
    // field, and sends nothing.
    m_uiTextInput->OnSendButtonPressed.Add(this, &ChatView::OnSendClicked);
    m_sendButtonUIItem->OnClick.Add(this, [this] {
        if (!m_uiTextInput->IsFocus()) OnSendClicked();
    });
    m_scrollView->OnScroll.Add(this, &ChatView::ScrollViewScrolled);
}

void ChatView::OnEnable()
{
    m_isInBackground = false;
    if (ObserverHandler* observer = ObserverHandler::Instance())
        observer->OnOnlineStatusChanged.Add(this, &ChatView::UpdateOnlineStatusOnCells);
    // Enter sends the message. With a real keyboard, the player can go on typing.
    Keyboard::OnDone().Add(this, [this] {
        if (!m_uiTextInput->IsFocus()) return;
        OnSendClicked();
        // Takes the focus back a frame later, since the field itself gives it up at the same event.
        if (!m_uiTextInput->RecievedTochKeyboardSize()) CallLater(0, [this] { m_uiTextInput->SetFocus(); });
    });
}

void ChatView::OnDisable()
{
    Keyboard::OnDone().Remove(this);
    if (ObserverHandler* observer = ObserverHandler::Instance())
        observer->OnOnlineStatusChanged.Remove(this, &ChatView::UpdateOnlineStatusOnCells);
    ChatMethods::OnSingleChatThreadUpdated().Remove(this, &ChatView::OnSingleChatThreadUpdated);
    m_chatObservableHandler = nullptr;
    for (const Ref<ChatMessageCell>& cell : m_activeCells)
        cell->GetObject().Destroy();
    m_activeCells.clear();
    for (auto& pool : m_cellPools) {
        for (const Ref<ChatMessageCell>& cell : pool)
            cell->GetObject().Destroy();
        pool.clear();
    }
    m_chatMessages.clear();
}

void ChatView::OnUpdate()
{
    if (m_chatObservableHandler) m_chatObservableHandler->Tick();
    // Marks messages as read while the chat is open, not when it is closed: closing the game would leave them unread.
    if (m_mayHaveUnread && !m_isInBackground && NavigationManager::Instance()->IsActiveView(m_chatView.Get()))
        UpdateTimestampLastSeen();
}

// ---- the friend ----

void ChatView::ShowFriend(const User& user)
{
    m_lastMessageTimestamp = 0;
    m_friend = user;
    m_chatMessages.clear();
    m_profieImage->SetProfileImage(user, /*checkForUpdatedPicture=*/false);
    m_username->SetText(user->GetUsernameTruncated() + " " + m_nameTagColorCode + user->GetTag());
    UpdateOnlineStatus();
    m_sendButton->SetInteractable(false);
    m_chatViewAnimations->ResetInputField();
    m_sentChatMessageCount = 0;
    ChatMethods::OnSingleChatThreadUpdated().Add(this, &ChatView::OnSingleChatThreadUpdated);
}

void ChatView::UpdateOnlineStatus()
{
    constexpr size_t LongestText = 25, ShortenedLength = 20;

    m_onlineText->GetObject().SetActive(m_friend->online);
    m_offlineTex->GetObject().SetActive(!m_friend->online);
    if (!m_friend->online) return m_offlineTex->SetText(Text("ui.friend_offline"));
    m_onlineText->SetText(
        Shorten(FriendsHelper::GetOnlineGameText(m_friend->applicationActivityId), LongestText, ShortenedLength));
}

// Despite its name, changes only the friend's status above the messages.
void ChatView::UpdateOnlineStatusOnCells(const Statuses& statuses)
{
    const auto status = std::ranges::find(statuses, m_friend->userId, &OstrelConnector::OnlineStatus::userId);
    if (status == statuses.end()) return;
    m_friend->online = status->online;
    m_friend->applicationActivityId = static_cast<OnlineApplicationActivity>(status->applicationActivityId);
    m_friend->timeSinceLastSeen = status->timeSinceLastSeen;
    UpdateOnlineStatus();
    // `OpenThread` has paused the requests for new messages if the friend couldn't write any.
    if (m_friend->online && m_friend->applicationActivityId == OnlineApplicationActivity::Online &&
        m_chatObservableHandler)
        m_chatObservableHandler->Unpause();
}

void ChatView::OnRemoveFriend()
{
    const auto onAnswer = [user = m_friend, page = m_friendViewController](Alert::AlertButtonType answer) {
        if (answer != Alert::AlertButtonType::Primary) return;
        FriendsMethods::RequestTerminateFriendship(*user);
        NavigationManager::Instance()->WhenIdle([page] { NavigationManager::Instance()->PopToViewController(*page); });
    };
    Alert::Instance()->ShowYesNoAlert(Text("alert.remove_friend_title"),
                                      Text("alert.remove_friend_description", m_friend->GetUsernameTruncated()),
                                      /*shadeDismissal=*/true, onAnswer);
}

// ---- the thread ----

void ChatView::SetupView(const User& user, const OstrelConnector::ChatThreadStripped& thread)
{
    ShowFriend(user);
    OpenThread(thread.ChatThreadId);
}

// For a friend with whom the player hasn't chatted yet.
void ChatView::SetUpChatViewWithoutChat(const User& user)
{
    ShowFriend(user);
    m_chatThreadId = CacheableChatThread::NoThread;
    m_chatObservableHandler = nullptr;
    UpdateChatCells();
}

// Shows the cached thread, and from then on regularly asks the backend for new messages.
void ChatView::OpenThread(int64_t threadId)
{
    m_chatThreadId = threadId;
    m_mayHaveUnread = true;
    m_chatObservableHandler = ChatMethods::CreateObservableHandlerForChatThread(
        threadId, /*receiver=*/nullptr, static_cast<float>(GameConfigMethods::GetGameConfig().chatRefreshRate));
    UpdateChatCells();
    m_chatObservableHandler->Notify(); // asks for new messages at once
    // A friend who is offline or in a match writes nothing, so the regular requests would be useless.
    if (!m_friend->online || m_friend->applicationActivityId != OnlineApplicationActivity::Online)
        m_chatObservableHandler->Pause();
}

// Called for every received thread, also of other chats. If this chat has no thread yet, the received one may be its
// first: the friend may have written.
void ChatView::OnSingleChatThreadUpdated(const Thread&)
{
    m_mayHaveUnread = true;
    if (m_chatThreadId != CacheableChatThread::NoThread) return UpdateChatCells();
    if (const auto thread = ChatHelper::GetStrippedChatThreadWithMember(m_friend->userId))
        OpenThread(thread->ChatThreadId);
}

// Called when the backend has answered to a message of the player. `thread` is null after a refusal.
void ChatView::RecievedChatThread(const Thread& thread)
{
    if (thread && m_chatThreadId == CacheableChatThread::NoThread)
        OpenThread(thread->ChatThreadId);
    else
        UpdateChatCells();
}

// Marks the thread as read if its last message isn't.
void ChatView::UpdateTimestampLastSeen()
{
    m_mayHaveUnread = false;
    const Thread thread = ChatMethods::GetCachedChatThread(m_chatThreadId);
    if (thread && !thread->MessagesList.empty() && !thread->MessagesList.back().SeenByRequestingUser)
        ChatMethods::RequestMarkChatAsRead(m_chatThreadId);
}

void ChatView::OnSendClicked()
{
    const std::string text = m_uiTextInput->GetText();
    if (text.empty()) return;
    const auto onAnswer = WhileAlive(this, [this, friendId = m_friend->userId](const Thread& thread, const auto&) {
        if (IsActiveAndEnabled() && m_friend->userId == friendId) RecievedChatThread(thread);
    });
    if (m_chatThreadId == CacheableChatThread::NoThread)
        ChatMethods::RequestStartNewChatThread(text, /*isSystem=*/false, {m_friend->userId}, /*tryFindExisting=*/true,
                                               onAnswer);
    else
        ChatMethods::RequestSendMessageToThread(m_chatThreadId, text, UserMethods::Player()->userId, onAnswer);
    // Shows the message before the backend has answered. Its bubble grows, except for the first message of a new chat.
    UpdateChatCells(/*localPrediction=*/m_chatThreadId != CacheableChatThread::NoThread);
    Audio::Post("SEND_MESSAGE_IN_CHAT");
    ++m_sentChatMessageCount;
    OnChatMessageSent();
    m_chatViewAnimations->ResetInputField();
}

void ChatView::OnClose()
{
    NavigationManager& navigation = *NavigationManager::Instance();
    if (!navigation.IsRunningViewAction() && navigation.CurrentView() == m_chatView.Get()) {
        navigation.Pop();
        Audio::Post("CLOSE_CHAT_WINDOW");
    }
    OnChatClose(m_sentChatMessageCount);
}
