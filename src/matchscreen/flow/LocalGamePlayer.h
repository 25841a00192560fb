#pragma once

#include "matchscreen/flow/GamePlayer.h"

// The player on this device.
class LocalGamePlayer : public GamePlayer {
public:
    int32_t GetPendingScore() const override { return m_pendingScore; }
    bool HasValidWord() const override { return m_validWord; }

    // Checks and scores what is laid out on the board; follows the board while the player's turn runs.
    void UpdatePendingScore();

private:
    int32_t m_pendingScore = 0;
    bool m_validWord = false;
    PUBLISH(LocalGamePlayer, GamePlayer)
};
