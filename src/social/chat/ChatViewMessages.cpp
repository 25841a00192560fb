#include "connector/Times.h"
#include "platform/objects/SceneObject.h"
#include "services/player/UserMethods.h"
#include "social/chat/ChatMessageCell.h"
#include "social/chat/ChatView.h"
#include "social/chat/ChatViewAnimations.h"
#include "ui/activators/SceneObjectExtensions.h"
#include "ui/scrolling/ScrollRectWithBounce.h"

#include <algorithm>

using OstrelConnector::CacheableChatThread;
using OstrelConnector::ChatThreadMessage;

namespace {

// Messages that are this close to the visible area have cells, too.
constexpr float InitialMargin = 500; // when the list is built
constexpr float Margin = 50;         // when the list is scrolled
// Older messages are added when the player is this close to the top of the list.
constexpr float DistanceToLoadOlder = 500;

// Players have ids above 0; the game itself writes as `System`.
ChatMessageCellType CellTypeOf(const ChatThreadMessage& message, int64_t player)
{
    if (message.SenderUserId == player) return ChatMessageCellType::PlayerCell;
    if (message.SenderUserId > 0) return ChatMessageCellType::FriendCell;
    return message.SenderUserId == ChatThreadMessage::System ? ChatMessageCellType::GameStats
                                                             : ChatMessageCellType::TimestampCell;
}

bool IsMoreThanHoursLater(int64_t hours, const ChatThreadMessage& message, const ChatThreadMessage* next)
{
    return next && message.Timestamp + hours * Times::MillisecondsPerHour < next->Timestamp;
}

// Compares two rows. Ignores the time, since the device and the backend may differ about when a message was written.
bool LookSame(const TWChatMessage& a, const TWChatMessage& b)
{
    return a.m_cellType == b.m_cellType && a.m_chatMessage.Message == b.m_chatMessage.Message &&
           a.m_showTipOnBackground == b.m_showTipOnBackground;
}

TWChatMessage CreateTimeStampCell(int64_t timestamp)
{
    return {.m_chatMessage = {.SenderUserId = ChatThreadMessage::System, .Timestamp = timestamp},
            .m_cellType = ChatMessageCellType::TimestampCell};
}

} // namespace

// Leaves the list as it is if nothing has changed, since the player may be reading older messages.
void ChatView::UpdateChatCells(bool localPrediction)
{
    Messages messages = GetModifiedChatMessages(*ChatMethods::GetThreadToShow(m_friend->userId));
    if (!messages.empty() && std::ranges::equal(messages, m_chatMessages, LookSame)) return;
    SearchForNewMessages(messages);
    if (localPrediction && !messages.empty()) messages.back().m_isNewMessage = true;
    m_chatMessages = std::move(messages);
    Refresh();
    if (m_chatViewAnimations->IsTextFieldUsed()) m_chatViewAnimations->AnimateContentUp();
}

void ChatView::Refresh()
{
    SetUpInitialChatMessages();
    PositionChatCells();
    if (m_windowBottomMessageY > m_scrollView->GetVisibleAreaLength())
        m_scrollView->SetScrollYPosition(m_scrollView->GetContentLength()); // to the newest message
}

ChatView::Messages ChatView::GetModifiedChatMessages(const CacheableChatThread& thread)
{
    constexpr int64_t MaxHoursInGroup = 1, MaxHoursWithoutTimestamp = 2;

    Messages rows;
    const std::vector<ChatThreadMessage>& messages = thread.MessagesList;
    if (messages.empty()) return rows;
    const auto player = UserMethods::Player();
    rows.push_back(CreateTimeStampCell(messages.front().Timestamp));
    for (size_t i = 0; i < messages.size(); ++i) {
        const ChatThreadMessage& message = messages[i];
        const ChatThreadMessage* next = i + 1 < messages.size() ? &messages[i + 1] : nullptr;
        const bool endsGroup =
            !next || next->SenderUserId != message.SenderUserId || IsMoreThanHoursLater(MaxHoursInGroup, message, next);
        rows.push_back({.m_chatMessage = message,
                        .m_showProfileImage = endsGroup,
                        .m_showTipOnBackground = endsGroup,
                        .m_cellType = CellTypeOf(message, player ? player->userId : 0)});
        if (IsMoreThanHoursLater(MaxHoursWithoutTimestamp, message, next))
            rows.push_back(CreateTimeStampCell(next->Timestamp));
    }
    return rows;
}

// Marks the messages that the friend has written since the last update: their bubbles grow.
void ChatView::SearchForNewMessages(Messages& messages)
{
    if (messages.empty()) return;
    if (m_chatMessages.empty()) { // the first messages that the chat shows don't count as new
        m_lastMessageTimestamp = messages.back().m_chatMessage.Timestamp;
        return;
    }
    int64_t latest = m_lastMessageTimestamp;
    for (size_t i = messages.size(); i-- > 0 && messages[i].m_chatMessage.Timestamp > m_lastMessageTimestamp;) {
        if (!messages[i].IsFriendCell()) continue;
        messages[i].m_isNewMessage = true;
        latest = std::max(latest, messages[i].m_chatMessage.Timestamp);
    }
    m_lastMessageTimestamp = latest;
}

// ---- cells ----

// Only the messages of the "window" have cells: those in the visible area, and a few above and below it. The list is as
// long as all messages from `m_topMessageIndex` on.

// The gap is larger below the last message of a group by the same sender.
float ChatView::HeightWithGap(const ChatMessageCell& cell) const
{
    return cell.GetHeight() + (cell.GetTwChatMessage().m_showTipOnBackground ? m_paddingCells : m_paddingSameSender);
}

// Returns a cell that shows the message at the index. Makes a new cell if the pool has none of this type.
ChatMessageCell& ChatView::GetPooledCell(size_t index)
{
    TWChatMessage& message = m_chatMessages[index];
    auto& pool = m_cellPools[static_cast<size_t>(message.m_cellType)];
    if (pool.empty()) {
        // In the order of `ChatMessageCellType`.
        const std::array templates{m_chatMessagePlayer, m_chatMessageFriend, m_chatMessageTimestamp, m_chatMessageGame};
        SceneObject& copy =
            SceneObject::Instantiate(*templates[static_cast<size_t>(message.m_cellType)], m_messageTransform.Get());
        pool.emplace_back(copy.GetComponent<ChatMessageCell>());
    }
    const Ref<ChatMessageCell> cell = pool.back();
    pool.pop_back();
    cell->GetObject().SetActive(true);
    switch (message.m_cellType) {
    case ChatMessageCellType::PlayerCell:
        cell->SetupMessage(message, UserMethods::Player());
        break;
    case ChatMessageCellType::FriendCell:
        cell->SetupMessage(message, m_friend);
        break;
    case ChatMessageCellType::TimestampCell:
        cell->SetupTimestampCell(message);
        break;
    case ChatMessageCellType::GameStats:
        cell->SetupGameCell(message, *m_friend);
        break;
    }
    return *cell;
}

void ChatView::PoolCell(ChatMessageCell& cell)
{
    cell.GetObject().SetActive(false);
    m_cellPools[static_cast<size_t>(cell.GetTwChatMessage().m_cellType)].emplace_back(cell);
}

// Makes the cells of the newest messages.
void ChatView::SetUpInitialChatMessages()
{
    m_scrollView->StopScrolling();
    m_scrollView->SetScrollYPosition(0);
    for (const Ref<ChatMessageCell>& cell : m_activeCells)
        PoolCell(*cell);
    m_activeCells.clear();

    float height = 0;
    size_t first = m_chatMessages.size();
    while (first > 0 && height < m_scrollView->GetVisibleAreaLength() + InitialMargin) {
        ChatMessageCell& cell = GetPooledCell(--first);
        m_activeCells.emplace_front(cell);
        height += HeightWithGap(cell);
    }
    m_topMessageIndex = m_windowTopMessageIndex = first;
    m_windowEndMessageIndex = m_chatMessages.size();
    m_windowTopMessageY = 0;
    m_windowBottomMessageY = height;
}

void ChatView::PositionChatCells()
{
    float y = 0;
    for (const Ref<ChatMessageCell>& cell : m_activeCells) {
        cell->GetTransform().SetLocalPosition({0, -y, 0});
        y += HeightWithGap(*cell);
    }
    m_realContentHeight = y;
    m_scrollView->SetContentLength(std::max(y, m_scrollView->GetVisibleAreaLength()));
}

// Adds cells for the messages that come near the visible area, and hides the cells that have left it.
void ChatView::ScrollViewScrolled(Vector3 position)
{
    if (m_chatMessages.empty()) return;
    float top = position.y - Margin; // the area from `top` to `bottom` needs cells
    AddOlderMessages(top);
    const float bottom = top + m_scrollView->GetVisibleAreaLength() + 2 * Margin;

    const auto moveTo = [](ChatMessageCell& cell, float y) { cell.GetTransform().SetLocalPosition({0, -y, 0}); };
    // Adds cells above, then below.
    while (top < m_windowTopMessageY && m_windowTopMessageIndex > m_topMessageIndex) {
        ChatMessageCell& cell = GetPooledCell(--m_windowTopMessageIndex);
        m_windowTopMessageY -= HeightWithGap(cell);
        moveTo(cell, m_windowTopMessageY);
        m_activeCells.emplace_front(cell);
    }
    while (bottom > m_windowBottomMessageY && m_windowEndMessageIndex < m_chatMessages.size()) {
        ChatMessageCell& cell = GetPooledCell(m_windowEndMessageIndex++);
        moveTo(cell, m_windowBottomMessageY);
        m_windowBottomMessageY += HeightWithGap(cell);
        m_activeCells.emplace_back(cell);
    }
    // Hides cells below, then above.
    while (m_activeCells.size() > 1 && m_windowBottomMessageY - HeightWithGap(*m_activeCells.back()) > bottom) {
        m_windowBottomMessageY -= HeightWithGap(*m_activeCells.back());
        --m_windowEndMessageIndex;
        PoolCell(*m_activeCells.back());
        m_activeCells.pop_back();
    }
    while (m_activeCells.size() > 1 && m_windowTopMessageY + HeightWithGap(*m_activeCells.front()) < top) {
        m_windowTopMessageY += HeightWithGap(*m_activeCells.front());
        ++m_windowTopMessageIndex;
        PoolCell(*m_activeCells.front());
        m_activeCells.pop_front();
    }
}

// Adds older messages above the list if the player has scrolled near its start. What is on the screen stays where it
// is: all cells and the scroll position move down by the height of the added messages, and so does `top`, the upper
// edge of the area that needs cells.
void ChatView::AddOlderMessages(float& top)
{
    float growth = 0;
    while (top + growth < DistanceToLoadOlder && m_topMessageIndex > 0) {
        ChatMessageCell& cell = GetPooledCell(--m_topMessageIndex); // only to measure it
        growth += HeightWithGap(cell);
        PoolCell(cell);
    }
    if (growth == 0) return;
    top += growth;
    m_windowTopMessageY += growth;
    m_windowBottomMessageY += growth;
    m_realContentHeight += growth;
    for (const Ref<ChatMessageCell>& cell : m_activeCells)
        cell->GetTransform().SetLocalPosition(cell->GetTransform().GetLocalPosition() - Vector3(0, growth, 0));
    m_scrollView->UpdateContentLength(m_scrollView->GetContentLength() + growth);
}
