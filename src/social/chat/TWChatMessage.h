#pragma once

#include "connector/ChatRequests.h"

// Stored nowhere, but told by number.
enum class ChatMessageCellType {
    PlayerCell = 0,
    FriendCell = 1,
    TimestampCell = 2,
    GameStats = 3, // what the game writes
};

// One row of a chat.
struct TWChatMessage {
    OstrelConnector::ChatThreadMessage m_chatMessage;
    // The last one of a run has both.
    bool m_showProfileImage = false;
    bool m_showTipOnBackground = false;
    ChatMessageCellType m_cellType = ChatMessageCellType::PlayerCell;
    bool m_isNewMessage = false; // grows when it is shown first

    bool IsFriendCell() const { return m_cellType == ChatMessageCellType::FriendCell; }
};
