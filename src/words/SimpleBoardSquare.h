#pragma once

#include "words/Tile.h"

#include <cstdint>
#include <memory>

// A square of the board, as the match's state and the solver use it.
struct SimpleBoardSquare {
    int32_t m_blocked = 0; // 0 free, 1 stone, 2 ice
    bool m_filled = false;
    bool m_locked = false; // holds a tile of an earlier move
    bool m_startSquare = false;
    int32_t m_letterMultiplier = 1; // 1 once the bonus is used
    int32_t m_wordMultiplier = 1;
    std::shared_ptr<Tile> m_filledWith;
    bool m_bonusUsed = false;
    int32_t m_blockedUntil = 0; // the turn at whose beginning the ice melts; 0 for a stone, or if unknown
};
