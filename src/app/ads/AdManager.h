/*
 * Declares the singleton that takes requests for interstitials and reports ads as possible at any
 * time.
 */
#pragma once

#include "platform/objects/Singleton.h"

// Shows advertisements between matches.
class AdManager : public Singleton<AdManager> {
public:
    bool CanShowAds() const { return true; }
    void ShowInterstitial();

private:
    PUBLISH(AdManager, Singleton<AdManager>)
};
