#pragma once

#include "platform/objects/Event.h"
#include "platform/objects/Singleton.h"

#include <functional>
#include <string>

// Shows advertisements between matches, and videos that the player watches for energy, where the device has a service
// for them.
//
// An interstitial fills the screen between two matches. It has to be loaded before it can be shown.
class AdManager : public Singleton<AdManager> {
public:
    static constexpr const char* placementInterstitialGameOver = "Game_Over";
    static constexpr const char* placementRewardedVideo = "DefaultRewardedVideo";

    // Raised when an interstitial has closed, and also when none could be loaded or shown: the game goes on.
    Event<> OnInterstitialEnded;
    // Set by the screen that offers a video, for as long as it is open.
    std::function<void(bool available)> OnRewardedVideoAvailablityChanged;
    std::function<void(const std::string& placement)> OnRewardedVideoSuccess;
    std::function<void(const std::string& error)> OnRewardedVideoFail;
    std::function<void()> OnRewardedClosed;

    // Whether this device gets advertisements at all. `CanShowInterstitial` and `CanShowRewardedVideo` tell whether one
    // can be shown now.
    bool CanShowAds() const;
    void LoadInterstitial();
    void ShowInterstitial();
    bool CanShowInterstitial() const;
    void ShowRewardedVideo();
    bool CanShowRewardedVideo() const;

protected:
    void OnWake() override;
    void OnStart() override;
    void OnPause(bool paused) override;

private:
    void ListenToInterstitials();
    void ListenToVideos();

    std::string m_applicationKey; // issued by the advertising service
    PUBLISH(AdManager, Singleton<AdManager>, m_applicationKey)
};
