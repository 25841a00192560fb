#pragma once

#include "boosters/BoosterEnums.h"
#include "platform/objects/Component.h"

// What boosters lay over a tile for a while.
class ActiveLetterTileModifier : public Component {
public:
    using Type = TileMark;

    // Whether a lock keeps the tile from being played.
    bool IsBlocked() const { return m_isBlocked; }

    // Locks add up: the tile is free once the last of them is lifted.
    void AddBlocker()
    {
        ++m_blockedCount;
        m_isBlocked = true;
    }
    void RemoveBlocker()
    {
        if (--m_blockedCount <= 0) m_isBlocked = false;
    }

private:
    bool m_isBlocked = false;
    int m_blockedCount = 0;
    PUBLISH(ActiveLetterTileModifier, Component)
};
