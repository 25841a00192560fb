#pragma once

#include "menus/Countdown.h"

// The countdown to the end of the starter pack's offer.
struct OfferCountdown : Countdown {
    bool hasEnded = false;

    static OfferCountdown Now();
};
