#pragma once

#include "services/settings/GameConfig.h"

#include <algorithm>

// The first level that unlocks no card. Reaching it brings gems and coins instead.
inline int32_t LevelWithoutCards(const GameConfig& game)
{
    int32_t level = 2;
    while (std::ranges::count(*game.lockedContent, level, &LockedContentConfig::level) > 0)
        ++level;
    return level;
}
