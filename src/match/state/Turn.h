#pragma once

#include "platform/objects/Ref.h"

#include <cstdint>

class GamePlayer;

// One turn of a match.
class Turn {
public:
    Turn() = default;
    Turn(int32_t index, int64_t playerId) : m_index(index), m_playerId(playerId) {}

    // Returns the turn's player in the running match.
    GamePlayer* GetPlayer() const;
    void SetPlayer(GamePlayer* player);

    int32_t m_index = 0; // from 0
    int64_t m_playerId = 0;

private:
    mutable Ref<GamePlayer> m_player;
};
