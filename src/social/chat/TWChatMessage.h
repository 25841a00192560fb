#pragma once

#include "connector/ChatRequests.h"

// The values are also indices into `ChatView::m_cellPools`.
enum class ChatMessageCellType {
    PlayerCell = 0,
    FriendCell = 1,
    TimestampCell = 2,
    GameStats = 3, // a message by the game, such as the result of a match
};

// One row of a chat.
struct TWChatMessage {
    OstrelConnector::ChatThreadMessage m_chatMessage;
    // The next two are true only for the last message of a group by the same sender.
    bool m_showProfileImage = false;
    bool m_showTipOnBackground = false; // the pointer of the bubble
    ChatMessageCellType m_cellType = ChatMessageCellType::PlayerCell;
    bool m_isNewMessage = false; // makes the bubble grow when the message is first shown

    bool IsFriendCell() const { return m_cellType == ChatMessageCellType::FriendCell; }
};
