/*
 * Passes the ad service's events on to the game, the log and the analytics, and decides whether
 * ads may be shown. The listeners are added on waking, before `OnStart` starts the service, so
 * that its first events aren't missed. Interstitials are loaded ahead of their use and report
 * through `OnInterstitialEnded`. Rewarded videos report through separate callbacks, each of which
 * may be unset.
 */
#include "services/ads/AdManager.h"

#include "connector/QueueExecutor.h"
#include "helpcentre/TermsWrapper.h"
#include "helpcentre/ZelCenter.h"
#include "platform/device/AdService.h"
#include "platform/log/Debug.h"
#include "services/KestrinHost.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/settings/BuildEnvironment.h"
#include "services/settings/GameConfigMethods.h"

REGISTER_COMPONENT(AdManager)

namespace {

using Level = AnalyticsManager::EventLevel;

constexpr bool WithRevenue = true, WithoutRevenue = false; // for the parameter `generatedRevenue` of `TrackAdEvent`

void Log(const std::string& event, const std::string& detail = {})
{
    Debug::Log("AdManager: " + event + "()" + (detail.empty() ? "" : " (" + detail + ")"));
}

} // namespace

void AdManager::OnWake()
{
    Singleton::OnWake();
    ListenToInterstitials();
    ListenToVideos();
}

void AdManager::OnStart()
{
    Singleton::OnStart();
    Log("Init");
    const KestrinHost* host = KestrinHost::Instance();
    const auto* terms = ZelCenterTool::ZelCenter::TermsOfService();
    // Without a host the user id is 0, and without terms there is no consent. The service
    // validates its setup only while logs are shown.
    AdService::Current().Start(m_applicationKey, host ? host->QueueExecutor().UserId : 0,
                               /*consent=*/terms && terms->HasBeenAccepted(), /*validate=*/Debug::ShowLogs());
    // Loaded now, so that an interstitial can be ready by the time a screen wants to show one.
    if (CanShowAds()) LoadInterstitial();
}

void AdManager::OnPause(bool paused) { AdService::Current().Pause(paused); }

// Whenever no interstitial is shown after all, `OnInterstitialEnded` is raised, too: a screen may be waiting for its
// end.
void AdManager::ListenToInterstitials()
{
    auto& events = AdService::Current().interstitial;
    events.OnReady.Add(this, [] { Log("InterstitialReadyEvent"); });
    events.OnOpened.Add(this, [] { Log("InterstitialOpenedEvent"); });
    events.OnShown.Add(this, [] {
        Log("InterstitialShowSucceededEvent");
        // An ad that was shown counts as revenue and is critical; a click is tracked without
        // revenue and as less urgent, and is also reported for attribution.
        AnalyticsManager::TrackAdEvent(AdCategory::interstitials, "InterstitialShowSucceededEvent", WithRevenue,
                                       Level::Critical);
    });
    events.OnClicked.Add(this, [] {
        Log("InterstitialClickedEvent");
        AnalyticsManager::TrackAdEvent(AdCategory::interstitials, "InterstitialClickedEvent", WithoutRevenue,
                                       Level::Important);
        AnalyticsManager::TrackAdClickedAttribution(AdCategory::interstitials);
    });
    events.OnClosed.Add(this, [this] {
        Log("InterstitialClosedEvent");
        // The next interstitial is requested before the listeners hear of the end, since they may
        // go on to another screen.
        LoadInterstitial();
        OnInterstitialEnded();
    });
    events.OnLoadFailed.Add(this, [this](const std::string& error) {
        Log("InterstitialLoadFailedEvent", error);
        // Loading also happens without a screen asking for an ad, as in `OnStart`, so listeners
        // must cope with an end that they weren't waiting for.
        OnInterstitialEnded();
    });
    events.OnShowFailed.Add(this, [this](const std::string& error) {
        Log("InterstitialShowFailedEvent", error);
        // Nothing is loaded here. If no interstitial is ready at the next `ShowInterstitial`, that
        // call requests one.
        OnInterstitialEnded();
    });
}

void AdManager::ListenToVideos()
{
    auto& events = AdService::Current().rewardedVideo;
    events.OnOpened.Add(this, [] { Log("RewardedVideoOpenedEvent"); });
    events.OnStarted.Add(this, [] { Log("RewardedVideoStartedEvent"); });
    events.OnEnded.Add(this, [] { Log("RewardedVideoEndedEvent"); });
    events.OnClosed.Add(this, [this] {
        Log("RewardedVideoClosedEvent");
        // Tells only that the video is gone. Whether the player has earned something comes
        // separately, through `OnRewardedVideoSuccess`.
        if (OnRewardedClosed) OnRewardedClosed();
    });
    events.OnAvailabilityChanged.Add(this, [this](bool available) {
        Log("RewardedVideoAvailabilityChangedEvent", available ? "True" : "False");
        if (OnRewardedVideoAvailablityChanged) OnRewardedVideoAvailablityChanged(available);
    });
    events.OnRewarded.Add(this, [this](const std::string& placement) {
        Log("RewardedVideoRewardedEvent", placement);
        AnalyticsManager::TrackAdEvent(AdCategory::videos, "RewardedVideoRewardedEvent", WithRevenue, Level::Critical);
        // The placement is passed on so that the receiver can tell which reward is due.
        if (OnRewardedVideoSuccess) OnRewardedVideoSuccess(placement);
    });
    events.OnShowFailed.Add(this, [this](const std::string& error) {
        Debug::LogError("AdManager: RewardedVideoShowFailedEvent() (" + error + ")");
        // A failed video is logged as an error, unlike a failed interstitial, and the receiver
        // gets the service's message.
        if (OnRewardedVideoFail) OnRewardedVideoFail(error);
    });
    events.OnClicked.Add(this, [] {
        AnalyticsManager::TrackAdEvent(AdCategory::videos, "RewardedVideoClickedEvent", WithoutRevenue,
                                       Level::Important);
        AnalyticsManager::TrackAdClickedAttribution(AdCategory::videos);
    });
}

bool AdManager::CanShowAds() const
{
    // The game config counts only in builds for Amazon: there, ads need `showAdsOnAmazon`, while
    // elsewhere an existing ad service is enough.
    return AdService::Current().Exists() &&
           (!BuildEnvironment::IsForAmazon() || GameConfigMethods::GetGameConfig().showAdsOnAmazon);
}

void AdManager::LoadInterstitial() { AdService::Current().LoadInterstitial(); }

void AdManager::ShowInterstitial()
{
    // The cap on the placement isn't checked here, so callers that must respect it ask
    // `CanShowInterstitial` first.
    if (AdService::Current().IsInterstitialReady())
        return AdService::Current().ShowInterstitial(placementInterstitialGameOver);
    Debug::LogWarning("AdManager: ShowInterstitial() failed, there is no interstitial to show!");
    LoadInterstitial();
    // Raised before this method returns, so a caller must have set up its waiting before the call.
    // The interstitial requested above serves a later call.
    OnInterstitialEnded();
}

bool AdManager::CanShowInterstitial() const
{
    // Both are needed: an ad can be loaded while its placement has reached its cap.
    return AdService::Current().IsInterstitialReady() && !AdService::Current().IsCapped(placementInterstitialGameOver);
}

void AdManager::ShowRewardedVideo()
{
    Debug::Log("AdManager: Show Rewarded video");
    AdService::Current().ShowRewardedVideo();
}

bool AdManager::CanShowRewardedVideo() const
{
    // Stricter than the test for interstitials, as it also asks `CanShowAds`. `ShowRewardedVideo`
    // repeats none of these checks, so they belong before that call.
    return CanShowAds() && AdService::Current().IsRewardedVideoReady() &&
           !AdService::Current().IsCapped(placementRewardedVideo);
}
