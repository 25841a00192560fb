#pragma once

#include "match/tiles/Padlock.h"

// The lock over a booster card.
class LockedBoosterEffect : public Padlock {
public:
    void AnimateOut() { Unlock(3, true); }

private:
    PUBLISH(LockedBoosterEffect, Padlock)
};
