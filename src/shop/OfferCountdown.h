#pragma once

#include <string>

// How long the starter pack is still offered.
struct OfferCountdown {
    std::string text; // "2 d 6 h"
    float refreshIn;  // seconds until the text changes
    bool hasEnded;

    static OfferCountdown Now();
};
