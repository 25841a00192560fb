#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

// Not built yet: shows advertisements between matches.
class AdManager : public Singleton<AdManager> {
public:
    Event<> OnInterstitialEnded; // or there was none to show

    bool CanShowAds() const { return true; }
    void ShowInterstitial();

private:
    PUBLISH(AdManager, Singleton<AdManager>)
};
