#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <string_view>

// Not built yet: shows advertisements between matches.
class AdManager : public Singleton<AdManager> {
public:
    Event<> OnInterstitialEnded; // or there was none to show

    bool CanShowAds() const { return true; }
    void ShowInterstitial();

    // A video that the player chooses to see for something. One screen at a time waits for it.
    std::function<void(std::string_view placement)> OnRewardedVideoSuccess;
    std::function<void()> OnRewardedClosed;
    bool CanShowRewardedVideo() const { return false; }
    void ShowRewardedVideo()
    {
        if (OnRewardedClosed) OnRewardedClosed();
    }

private:
    PUBLISH(AdManager, Singleton<AdManager>)
};
