#pragma once

#include <cstdint>

class EndState;
class GameState;

// Not built yet: the chats with friends.
class ChatMethods {
public:
    // Writes the result of a match between friends into their chat.
    static void RequestSendFriendGameStats(int64_t opponentId, const GameState& state, const EndState& end,
                                           int32_t player1Score, int32_t player2Score)
    {
    }
};
