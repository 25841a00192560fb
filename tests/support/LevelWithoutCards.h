#pragma once

#include "services/settings/GameConfig.h"

#include <algorithm>

// The first one that brings gems and coins, since no card is found from it on.
inline int32_t LevelWithoutCards(const GameConfig& game)
{
    int32_t level = 2;
    while (std::ranges::count(*game.lockedContent, level, &LockedContentConfig::level) > 0)
        ++level;
    return level;
}
