#pragma once

#include "connector/ChatRequests.h"

// The numbers are indices of the chat's pools of cells.
enum class ChatMessageCellType {
    PlayerCell = 0,
    FriendCell = 1,
    TimestampCell = 2,
    GameStats = 3, // what the game writes
};

// One row of a chat.
struct TWChatMessage {
    OstrelConnector::ChatThreadMessage m_chatMessage;
    // Both are true for the last of several messages in a row by the same player.
    bool m_showProfileImage = false;
    bool m_showTipOnBackground = false;
    ChatMessageCellType m_cellType = ChatMessageCellType::PlayerCell;
    bool m_isNewMessage = false; // its bubble grows when it is first shown

    bool IsFriendCell() const { return m_cellType == ChatMessageCellType::FriendCell; }
};
