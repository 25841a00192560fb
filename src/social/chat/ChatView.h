#pragma once

#include "connector/FriendRequests.h"
#include "platform/objects/Component.h"
#include "platform/objects/Event.h"
#include "services/friends/ChatMethods.h"
#include "services/player/TarnwickUser.h"
#include "social/chat/TWChatMessage.h"

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class ButtonStateDisplay;
class ChatMessageCell;
class ChatViewAnimations;
class ClickableItem;
class ProfileImage;
class SceneObject;
class ScrollRectWithBounce;
class TextInputTW;
class TextMesh;
class ViewController;

// The chat with one friend. Only the visible messages, and a few above and below them, have cells.
class ChatView : public Component {
public:
    using User = std::shared_ptr<TarnwickUser>;

    Event<> OnChatMessageSent;
    // Raised with the number of messages that the player has sent since the chat was opened.
    Event<int32_t> OnChatClose;

    // Prepare a chat that already has a thread, or the first chat with a friend. The caller then pushes the view.
    void SetupView(const User& user, const OstrelConnector::ChatThreadStripped& thread);
    void SetUpChatViewWithoutChat(const User& user);

    float GetRealContentHeight() const { return m_realContentHeight; }
    // Shows the newest messages. Call this after the height of the visible area has changed.
    void Refresh();

protected:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnFocus(bool hasFocus) override { m_isInBackground = !hasFocus; }
    void OnPause(bool paused) override { m_isInBackground = paused; }

private:
    using Thread = ChatMethods::Thread;
    using Messages = std::vector<TWChatMessage>;
    using Statuses = std::vector<OstrelConnector::OnlineStatus>;

    // ---- the friend ----
    void ShowFriend(const User& user);
    void UpdateOnlineStatus();
    // Despite its name, shows the friend's status above the messages.
    void UpdateOnlineStatusOnCells(const Statuses& statuses);
    void OnRemoveFriend();

    // ---- the thread ----
    void OpenThread(int64_t threadId);
    void OnSingleChatThreadUpdated(const Thread& thread);
    void RecievedChatThread(const Thread& thread);
    void UpdateTimestampLastSeen(); // marks the thread as read
    void OnSendClicked();
    void OnClose();

    // ---- the messages ----
    // With `localPrediction`, the player has just written the last message, and its bubble grows.
    void UpdateChatCells(bool localPrediction = false);
    static Messages GetModifiedChatMessages(const OstrelConnector::CacheableChatThread& thread);
    void SearchForNewMessages(Messages& messages); // marks them, so that their bubbles grow

    // ---- the cells of the messages ----
    void SetUpInitialChatMessages();
    void PositionChatCells();
    void ScrollViewScrolled(Vector3 position);
    void AddOlderMessages(float& top);
    ChatMessageCell& GetPooledCell(size_t index); // for this message; a new cell if the pool is empty
    void PoolCell(ChatMessageCell& cell);
    float HeightWithGap(const ChatMessageCell& cell) const;

    Ref<ClickableItem> m_closeButton;
    Ref<ClickableItem> m_removeFriend;
    Ref<ClickableItem> m_sendButtonUIItem;
    Ref<ProfileImage> m_profieImage;
    Ref<TextMesh> m_username;
    Ref<ViewController> m_chatView; // the view of this chat

    // Templates.
    Ref<SceneObject> m_chatMessagePlayer;
    Ref<SceneObject> m_chatMessageFriend;
    Ref<SceneObject> m_chatMessageTimestamp;
    Ref<SceneObject> m_chatMessageGame;

    Ref<SceneObject> m_messageTransform; // the parent of all cells
    Ref<TextInputTW> m_uiTextInput;
    Ref<ButtonStateDisplay> m_sendButton;
    std::string m_nameTagColorCode = "^C6EC2D2FF"; // colours the tag behind the friend's name
    float m_paddingCells = 15;                     // below the last message of a group by the same sender
    float m_paddingSameSender = 5;                 // below all other rows
    Ref<ScrollRectWithBounce> m_scrollView;
    Ref<ChatViewAnimations> m_chatViewAnimations;
    Ref<TextMesh> m_onlineText;
    Ref<TextMesh> m_offlineTex;
    Ref<ViewController> m_friendViewController; // the friends page

    User m_friend;
    int64_t m_chatThreadId = OstrelConnector::CacheableChatThread::NoThread;
    std::unique_ptr<ChatMethods::ThreadObserver> m_chatObservableHandler; // asks the backend for new messages
    bool m_mayHaveUnread = false;       // a thread has been received since this chat was last marked as read
    bool m_isInBackground = false;      // the game's window has no focus, or the game is paused
    int64_t m_lastMessageTimestamp = 0; // of the friend's newest message that has been shown
    int32_t m_sentChatMessageCount = 0;

    Messages m_chatMessages;
    std::deque<Ref<ChatMessageCell>> m_activeCells;               // the oldest first
    std::array<std::vector<Ref<ChatMessageCell>>, 4> m_cellPools; // by type
    float m_realContentHeight = 0;                                // without the space that fills up a short list
    size_t m_topMessageIndex = 0; // the oldest message that `m_realContentHeight` includes, with or without a cell
    size_t m_windowTopMessageIndex = 0; // the first message that has a cell
    size_t m_windowEndMessageIndex = 0; // one past the last message that has a cell
    float m_windowTopMessageY = 0;      // the upper edge of the first cell, from the top of the list
    float m_windowBottomMessageY = 0;   // the lower edge of the last cell
    PUBLISH(ChatView, Component, m_closeButton, m_removeFriend, m_sendButtonUIItem, m_profieImage, m_username,
            m_chatView, m_chatMessagePlayer, m_chatMessageFriend, m_chatMessageTimestamp, m_chatMessageGame,
            m_messageTransform, m_uiTextInput, m_sendButton, m_nameTagColorCode, m_paddingCells, m_paddingSameSender,
            m_scrollView, m_chatViewAnimations, m_onlineText, m_offlineTex, m_friendViewController)
};
