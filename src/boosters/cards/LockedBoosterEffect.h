#pragma once

#include "match/tiles/Padlock.h"

// The padlock over a booster card.
class LockedBoosterEffect : public Padlock {
public:
    void AnimateOut() { Unlock(/*delay=*/3, /*shakesParent=*/true); }

private:
    PUBLISH(LockedBoosterEffect, Padlock)
};
