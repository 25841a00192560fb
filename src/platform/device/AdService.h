#pragma once

#include "platform/device/DeviceService.h"
#include "platform/objects/Event.h"

#include <cstdint>
#include <string>
#include <string_view>

// Shows advertisements: pictures between two screens, and videos that the player chooses to watch for a reward. Events
// come on the main thread.
class AdService : public DeviceService<AdService> {
public:
    struct Interstitial { // a picture between two screens
        Event<> OnReady, OnShown, OnOpened, OnClicked, OnClosed;
        Event<const std::string&> OnLoadFailed, OnShowFailed; // the reason
    };
    struct RewardedVideo {
        Event<> OnOpened, OnStarted, OnEnded, OnClosed, OnClicked;
        Event<bool> OnAvailabilityChanged;
        Event<const std::string&> OnRewarded;   // the placement (a name for the spot in the game that shows it)
        Event<const std::string&> OnShowFailed; // the reason
    };
    Interstitial interstitial;
    RewardedVideo rewardedVideo;

    // Whether this device has an advertisement service.
    virtual bool Exists() { return false; }
    // `consent` says whether the player has agreed to the terms. With `validate`, the service checks whether the game
    // is set up for it correctly.
    virtual void Start(const std::string& applicationKey, int64_t userId, bool consent, bool validate) {}
    virtual void Pause(bool paused) {}
    virtual void LoadInterstitial() {}
    virtual bool IsInterstitialReady() { return false; }
    virtual void ShowInterstitial(std::string_view placement) {}
    virtual bool IsRewardedVideoReady() { return false; }
    virtual void ShowRewardedVideo() {}
    // Whether the placement has reached its limit of advertisements for now.
    virtual bool IsCapped(std::string_view placement) { return false; }
};
