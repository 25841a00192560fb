#include "matchscreen/widgets/AdFadeout.h"
#include "platform/device/AdService.h"
#include "platform/device/MarketingServices.h"
#include "platform/device/PushService.h"
#include "platform/drawing/Screen.h"
#include "platform/files/Preferences.h"
#include "realtime/schema/end_state_generated.h"
#include "services/ads/AdManager.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/OstrelEvents.h"
#include "services/commerce/EnergyConfigMethods.h"
#include "services/notifications/NotificationScheduler.h"
#include "services/notifications/PushMessaging.h"
#include "services/player/MatchFigures.h"
#include "tests/support/AuthoredFiles.h"
#include "tests/support/MenuOfTest.h"
#include "ui/display/TWUtils.h"

#include <algorithm>

namespace {

constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour;

struct PushesOfTest : PushService {
    Status GetStatus() override { return status; }
    void Repair(std::function<void()> whenDone) override
    {
        ++repairs;
        whenDone();
    }
    Status status = Status::Available;
    int repairs = 0;
};

struct AdsOfTest : AdService {
    bool Exists() override { return true; }
    void LoadInterstitial() override { ++loaded; }
    bool IsInterstitialReady() override { return loaded > 0; }
    void ShowInterstitial(std::string_view place) override { placement = place; }
    int loaded = 0;
    std::string placement;
};

// Notes what both are told, as "name value …".
struct MarketingOfTest : AttributionService, SocialKit {
    using Values = std::map<std::string, std::string>;

    void Track(const std::string& token, const Values& values) override { Note(token, values); }
    void TrackRevenue(const std::string& token, const Revenue& price) override { Note(token, price); }
    void LogEvent(const std::string& name, const Values& values) override { Note(name, values); }
    void LogPurchase(const Revenue& price) override { Note("Purchase", price); }

    void Note(std::string text, const Values& values)
    {
        for (const auto& [key, value] : values)
            text += " " + key + "=" + value;
        told.push_back(text);
    }
    void Note(const std::string& name, const Revenue& price)
    {
        Note(name, Values{{price.currency, OstrelConnector::InvariantText(price.amount)}});
    }
    std::vector<std::string> told;
};

// What the backend has written down, as "name key=value …".
std::vector<std::string> Events(std::string_view name)
{
    std::vector<std::string> events;
    for (const Database::Row& row : LocalPeers::Current().GetBackend()->GetPlayers().GetDatabase().Run(
             "SELECT tracks FROM events WHERE name = ? ORDER BY id", {std::string(name)}))
        events.push_back(row.Text(0));
    return events;
}

} // namespace

TEST(Reminders, KeepOutOfTheNight)
{
    const std::pair<int64_t, int64_t> cases[] = {{22 * Hour + 59 * Minute, 22 * Hour + 59 * Minute},
                                                 {23 * Hour, Day + 7 * Hour},
                                                 {23 * Hour + 30 * Minute, Day + 7 * Hour},
                                                 {3 * Hour, 7 * Hour},
                                                 {7 * Hour, 7 * Hour},
                                                 {0, 7 * Hour}};
    for (const auto& [time, moved] : cases)
        EXPECT_EQ(NotificationScheduler::GetDontDisturbModifiedTime(5 * Day + time), 5 * Day + moved) << time / Minute;
}

TEST(Reminders, TellOfTheEnergyWhileTheGameIsAway)
{
    MenuOfTest menu;
    const auto& planned = RecordingDevice::Current().notifications;
    const auto tellsOfEnergy = [&] {
        return std::ranges::any_of(planned, [](const LocalNotification& reminder) {
            return reminder.delay > 0 &&
                   reminder.body == "Your energy is full again. The lake is calm, the board is free.";
        });
    };
    Scenes::SetPaused(true);
    EXPECT_FALSE(tellsOfEnergy()) << "it is full";
    Scenes::SetPaused(false);

    UserMethods::PlayerState().currentEnergy = EnergyConfigMethods::GetMaxEnergy() - 5;
    Scenes::SetPaused(true);
    EXPECT_TRUE(tellsOfEnergy());
    const auto whenOpened = planned.back().whenOpened;
    Scenes::SetPaused(false);
    whenOpened();
    menu.world.Run(1);
    EXPECT_EQ(Events("LaunchedFromNotification").size(), 1u);
    EXPECT_TRUE(planned.empty());
}

TEST(PushMessages, RegisterTheDeviceOnce)
{
    const auto pushes = std::make_shared<PushesOfTest>();
    MenuOfTest menu;
    PushService::Use(pushes);
    auto& messaging = *Scenes::FindComponent<PushMessaging>();
    messaging.Initialize();
    pushes->OnTokenReceived("token-1");
    pushes->OnTokenReceived("token-1");
    menu.world.Run(1);
    EXPECT_EQ(Preferences::Current().Get("PushToken", ""), "token-1");
    EXPECT_EQ(pushes->repairs, 0);
    pushes->OnMessageReceived({.data = {{"ostrel.type", "ostrel.client.push"},
                                        {"ostrel.client.push.type", "NOTIFY_OBSERVABLE"},
                                        {"ostrel.client.push.payload", "not json"}}});
}

TEST(Advertisements, AreCoveredUntilTheMenusAreThere)
{
    MenuOfTest menu;
    AdFadeout& cover = *AdFadeout::Instance();
    AdManager& manager = *AdManager::Instance();
    EXPECT_FALSE(manager.CanShowAds()) << "this device has none";

    const auto ads = std::make_shared<AdsOfTest>();
    AdService::Use(ads);
    EXPECT_TRUE(manager.CanShowAds());
    manager.LoadInterstitial();
    cover.ShowFadeout();
    manager.ShowInterstitial();
    menu.world.Run(1);
    EXPECT_EQ(ads->placement, "Game_Over");
    cover.AdClosed();
    TWUtils::ChangeObjectsToMainPopupLayer(cover.GetObject()); // there is no match here, whose cameras would show it
    menu.world.Run(1.5);
    Screen::Save("ad_cover");
    EXPECT_TRUE(cover.IsAdRunning());
    cover.MainViewShown();
    menu.world.Run(0.5);
    EXPECT_FALSE(cover.IsAdRunning());

    cover.ShowFadeout(); // one that never tells of its end
    cover.MainViewShown();
    menu.world.Run(2.9);
    EXPECT_TRUE(cover.IsAdRunning());
    menu.world.Run(0.6);
    EXPECT_FALSE(cover.IsAdRunning());
}

TEST(Advertisements, AreReported)
{
    MenuOfTest menu;
    AdService& service = AdService::Current();
    AdManager& manager = *AdManager::Instance();
    std::string heard;
    manager.OnRewardedVideoSuccess = [&](const std::string& place) { heard += place; };
    manager.OnRewardedVideoFail = [&](const std::string& error) { heard += "; " + error; };
    manager.OnRewardedClosed = [&] { heard += "; closed"; };
    service.interstitial.OnShown();
    service.interstitial.OnClicked();
    service.rewardedVideo.OnRewarded("DefaultRewardedVideo");
    service.rewardedVideo.OnClicked();
    service.rewardedVideo.OnShowFailed("no film");
    service.rewardedVideo.OnClosed();
    menu.world.Run(1);
    EXPECT_EQ(heard, "DefaultRewardedVideo; no film; closed");
    EXPECT_EQ(Events("ShowAd").size(), 4u);
}

TEST(Reports, ReachTheBackendWithTheirValues)
{
    MenuOfTest menu;
    AnalyticsManager::TrackCardPick(2, 1, "booster_pack_premium_picker");
    AnalyticsManager::LogCustomEvent("Chatter", AnalyticsManager::EventLevel::Verbose,
                                     AnalyticsManager::EventLevel::Critical);
    menu.world.Run(1);
    ASSERT_EQ(Events("CardPick").size(), 1u);
    const std::string pick = Events("CardPick")[0];
    for (const char* value : {R"("key":"Card","value":"2")", R"("key":"Respin","value":"1")", R"("key":"level")",
                              R"("key":"trophies")", R"("key":"ipv6Only","value":"False")"})
        EXPECT_NE(pick.find(value), pick.npos) << pick;
    OstrelEvents::LogEvent(3, "home", "play", "tap");
    menu.world.Run(1);
    ASSERT_EQ(Events("Gui").size(), 1u);
    EXPECT_TRUE(Events("Gui")[0].ends_with(R"(,3,home,play,tap"}])")) << Events("Gui")[0];
    EXPECT_TRUE(Events("Chatter").empty()) << "more than the configuration asks for";
    EXPECT_FALSE(Events("TutorialFunnel").empty());
}

TEST(Marketing, HearsOfMatchesAndPurchases)
{
    const AuthoredFiles files{{"templates/reports.json", R"({"components": [{"type": "AnalyticsManager", "m_tokens": {
        "revenueEventToken": "revenue", "matchCompleteEventToken": "match", "played3GamesEventToken": "three",
        "played5GamesEventToken": "five", "played10GamesEventToken": "ten", "played30GamesEventToken": "thirty",
        "played10GamesFirstDayEventToken": "ten at once"}}]})"}};
    World world;
    const auto marketing = std::make_shared<MarketingOfTest>();
    AttributionService::Use(marketing);
    SocialKit::Use(marketing);
    AuthoredFiles::Make("reports");
    AnalyticsManager::TrackStartGame({}); // the tutorial
    TWUserState& state = UserMethods::PlayerState();
    state.TutorialPlayed = true;

    using enum PlayerEndGameStatusProto;
    using Told = std::vector<std::string>;
    const auto expect = [&](int32_t matches, PlayerEndGameStatusProto end, const Told& told) {
        state.GamesPlayed = matches;
        marketing->told.clear();
        AnalyticsManager::TrackCompleteGame({}, end);
        EXPECT_EQ(marketing->told, told);
    };
    expect(2, Lost, {"match didWin=False", "CompleteGame didWin=False"});
    expect(3, Won, {"match didWin=True", "CompleteGame didWin=True", "three", "Played3Games"});
    expect(5, Draw, {"match didWin=False", "CompleteGame didWin=True", "five", "Played5Games"});
    expect(10, Won, {"match didWin=True", "CompleteGame didWin=True", "ten", "Played10Games", "ten at once"});
    world.Step(Day / 1000);
    expect(10, Won, {"match didWin=True", "CompleteGame didWin=True", "ten", "Played10Games"});
    expect(30, Won, {"match didWin=True", "CompleteGame didWin=True", "thirty", "Played30Games"});

    marketing->told.clear();
    AnalyticsManager::TrackRevenueEvent({4.99, "SEK"});
    EXPECT_EQ(marketing->told, (Told{"revenue SEK=4.99", "Purchase SEK=4.99"}));
}
