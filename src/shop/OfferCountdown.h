#pragma once

#include "menus/Countdown.h"

// How long the starter pack is still offered.
struct OfferCountdown : Countdown {
    bool hasEnded = false;

    static OfferCountdown Now();
};
