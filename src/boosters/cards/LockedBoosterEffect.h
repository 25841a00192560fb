#pragma once

#include "match/tiles/Padlock.h"

// The padlock over a booster card.
class LockedBoosterEffect : public Padlock {
public:
    void AnimateOut()
    {
        constexpr float Delay = 3;
        constexpr bool ShakesCard = true;
        Unlock(Delay, ShakesCard);
    }

private:
    PUBLISH(LockedBoosterEffect, Padlock)
};
