#pragma once

#include "match/tiles/Padlock.h"

// The lock that lies over a tile.
class LockedTileEffect : public Padlock {
public:
    // Opens the lock. With `applyTileRotation` the tile shakes.
    void AnimateOut(bool applyTileRotation, float delay) { Unlock(delay, applyTileRotation); }

private:
    PUBLISH(LockedTileEffect, Padlock)
};
