#pragma once

#include "services/settings/GameConfig.h"

#include <algorithm>

// Returns the first level that unlocks no card. A player who reaches it gets gems and coins instead.
inline int32_t LevelWithoutCards(const GameConfig& game)
{
    int32_t level = 2; // players begin with level 1
    while (std::ranges::count(*game.lockedContent, level, &LockedContentConfig::level) > 0)
        ++level;
    return level;
}
