/*
 * Checks what the game exchanges with the device and the backend: reminders, push messages,
 * advertisements, analytics and marketing events. Small fakes take the place of the platform's
 * services through `Use` and record what they are asked to do, while the tests call the services'
 * callbacks themselves, as the platform would. Events for the backend are read from its database
 * with `EventsOnBackend`, after the world has run for a second. Time passes only when a test runs
 * or steps the world, so waits are exact.
 */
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

// The world counts in seconds instead, so a whole day is passed to it as Day / 1000 = 86,400.
constexpr int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour; // in milliseconds

struct PushServiceOfTest : PushService {
    Status GetStatus() override { return status; }
    void Repair(std::function<void()> whenDone) override
    {
        // Reports the end at once, within the call, so a caller that waits for the repair goes on
        // without any time passing. The counter lets a test prove that no repair was asked for.
        ++repairs;
        whenDone();
    }
    Status status = Status::Available;
    int repairs = 0;
};

// An interstitial is ready as soon as one load has been requested, and stays ready after it was
// shown. The fake reports neither the start nor the end of an advertisement, so a test has to do
// that by hand.
struct AdServiceOfTest : AdService {
    bool Exists() override { return true; }
    void LoadInterstitial() override { ++loaded; }
    bool IsInterstitialReady() override { return loaded > 0; }
    void ShowInterstitial(std::string_view place) override { placement = place; }
    int loaded = 0;
    std::string placement;
};

// Records the events that these services get, as "name key=value …".
struct MarketingOfTest : AttributionService, SocialKit {
    using Values = std::map<std::string, std::string>;

    // Both services write to the same list, so an expected list also fixes the order in which the
    // two are called. The attribution service is given a token where the social service gets a
    // name.
    void Track(const std::string& token, const Values& values) override { Record(token, values); }
    void TrackRevenue(const std::string& token, const Revenue& price) override { Record(token, price); }
    void LogEvent(const std::string& name, const Values& values) override { Record(name, values); }
    void LogPurchase(const Revenue& price) override { Record("Purchase", price); }

    // The event is taken by value because the text is built in it. The map is sorted by key, so
    // the text doesn't depend on the order in which the values were added.
    void Record(std::string event, const Values& values)
    {
        for (const auto& [key, value] : values)
            event += " " + key + "=" + value;
        events.push_back(event);
    }
    void Record(const std::string& name, const Revenue& price)
    {
        // The currency becomes the key and the amount its value: 4.99 in SEK for the token
        // "revenue" is recorded as "revenue SEK=4.99".
        Record(name, Values{{price.currency, OstrelConnector::InvariantText(price.amount)}});
    }
    std::vector<std::string> events;
};

// Returns the events with this name that the backend has stored, each as a JSON text with its values.
std::vector<std::string> EventsOnBackend(std::string_view name)
{
    std::vector<std::string> events;
    // The rows are sorted by id, so index 0 is the stored event with the lowest id. The result is
    // empty if no event has this name.
    for (const Database::Row& row : LocalPeers::Current().GetBackend()->GetPlayers().GetDatabase().Run(
             "SELECT tracks FROM events WHERE name = ? ORDER BY id", {std::string(name)}))
        events.push_back(row.Text(0));
    return events;
}

} // namespace

TEST(Reminders, AreMovedFromTheNightToTheMorning)
{
    // Each pair is a time of day and the time expected for it. The night begins at exactly 23:00
    // and ends at exactly 7:00: 22:59 and 7:00 stay as they are. From 23:00 on, the morning is
    // that of the next day, hence Day + 7 * Hour, but after midnight it is that of the same day.
    const std::pair<int64_t, int64_t> cases[] = {{22 * Hour + 59 * Minute, 22 * Hour + 59 * Minute},
                                                 {23 * Hour, Day + 7 * Hour},
                                                 {23 * Hour + 30 * Minute, Day + 7 * Hour},
                                                 {3 * Hour, 7 * Hour},
                                                 {7 * Hour, 7 * Hour},
                                                 {0, 7 * Hour}};
    // Five days are added on both sides, so the method has to find the time of day within a larger
    // number and must keep the date: 3:00 on that day becomes 7:00 on that day.
    for (const auto& [time, moved] : cases)
        EXPECT_EQ(NotificationScheduler::GetDontDisturbModifiedTime(5 * Day + time), 5 * Day + moved)
            << "for a reminder " << time / Minute << " minutes after midnight";
}

TEST(Reminders, AnnounceFullEnergyWhileTheGameIsPaused)
{
    MenuOfTest menu;
    // A reference to the device's own list, so the checks below see each later change to it.
    const auto& planned = RecordingDevice::Current().notifications;
    const auto hasEnergyReminder = [&] {
        return std::ranges::any_of(planned, [](const LocalNotification& reminder) {
            return reminder.delay > 0 &&
                   reminder.body == "Your energy is full again. The lake is calm, the board is free.";
        });
    };
    Scenes::SetPaused(true);
    EXPECT_FALSE(hasEnergyReminder()) << "there is a reminder though the energy was full already";
    Scenes::SetPaused(false);

    // With five units missing, the energy is full only at some time in the future, which gives the
    // reminder a delay above zero.
    UserMethods::PlayerState().currentEnergy = EnergyConfigMethods::GetMaxEnergy() - 5;
    Scenes::SetPaused(true);
    EXPECT_TRUE(hasEnergyReminder());
    // Copied before the game resumes, because the list is expected to be empty once the game is
    // open again. A reference into it would then point to nothing.
    const auto whenOpened = planned.back().whenOpened;
    Scenes::SetPaused(false);
    whenOpened();
    menu.world.Run(1);
    EXPECT_EQ(EventsOnBackend("LaunchedFromNotification").size(), 1u);
    EXPECT_TRUE(planned.empty()) << "reminders are still planned while the game is open";
}

TEST(PushMessages, StoreTheDevicesTokenAndSurviveABrokenMessage)
{
    const auto service = std::make_shared<PushServiceOfTest>();
    MenuOfTest menu;
    // The fake is put in place before `Initialize`, so that the tokens and messages sent through
    // it below reach the messaging.
    PushService::Use(service);
    auto& messaging = *Scenes::FindComponent<PushMessaging>();
    messaging.Initialize();
    service->OnTokenReceived("token-1");
    service->OnTokenReceived("token-1"); // the same once more does no harm
    menu.world.Run(1);
    EXPECT_EQ(Preferences::Current().Get("PushToken", ""), "token-1");
    EXPECT_EQ(service->repairs, 0) << "a service that is available was repaired";
    // Must not throw, though the message's payload can't be read.
    service->OnMessageReceived({.data = {{"ostrel.type", "ostrel.client.push"},
                                         {"ostrel.client.push.type", "NOTIFY_OBSERVABLE"},
                                         {"ostrel.client.push.payload", "not json"}}});
}

TEST(Advertisements, LeaveTheScreenCoveredUntilTheMenusAreShown)
{
    MenuOfTest menu;
    AdFadeout& cover = *AdFadeout::Instance();
    const auto isCovered = [&] { return cover.IsAdRunning(); }; // also true after the advertisement
    AdManager& manager = *AdManager::Instance();
    EXPECT_FALSE(manager.CanShowAds()) << "ads can be shown on a device without an ad service";

    const auto ads = std::make_shared<AdServiceOfTest>();
    AdService::Use(ads);
    EXPECT_TRUE(manager.CanShowAds());
    // The fake has nothing ready until a load was requested, so this comes before the
    // advertisement is shown.
    manager.LoadInterstitial();
    cover.ShowFadeout();
    manager.ShowInterstitial();
    menu.world.Run(1);
    // The test passes no placement, so this name comes from the manager.
    EXPECT_EQ(ads->placement, "Game_Over");
    cover.AdClosed();
    // In the game, a camera of the match shows the cover here. This test has only the cameras of the menus, which show
    // another layer, so the cover has to move there for the picture.
    TWUtils::ChangeObjectsToMainPopupLayer(cover.GetObject());
    menu.world.Run(1.5);
    Screen::Save("ad_cover");
    // The advertisement has ended, but that alone must not remove the cover: it also waits for
    // `MainViewShown`.
    EXPECT_TRUE(isCovered()) << "the cover is gone before the menus are shown";
    cover.MainViewShown();
    menu.world.Run(0.5);
    EXPECT_FALSE(isCovered()) << "the cover stays over the menus";

    // The end of this advertisement is never reported: after three seconds the cover no longer waits for it.
    cover.ShowFadeout();
    cover.MainViewShown();
    // 2.9 s lie just below the limit of three seconds. With the 0.6 s that follow, 3.5 s have
    // passed, which leaves half a second for the fading.
    menu.world.Run(2.9);
    EXPECT_TRUE(isCovered()) << "the cover hasn't waited for the advertisement";
    menu.world.Run(0.6); // it also takes a moment to fade out
    EXPECT_FALSE(isCovered()) << "the cover still waits for the advertisement";
}

TEST(Advertisements, CallTheirListenersAndAreReported)
{
    MenuOfTest menu;
    AdService& service = AdService::Current();
    AdManager& manager = *AdManager::Instance();
    // Collects the listeners' calls in their order. The interstitial's callbacks add nothing to
    // it, since only listeners for rewarded videos are set.
    std::string calls;
    manager.OnRewardedVideoSuccess = [&](const std::string& placement) { calls += placement; };
    manager.OnRewardedVideoFail = [&](const std::string& error) { calls += "; " + error; };
    manager.OnRewardedClosed = [&] { calls += "; closed"; };
    service.interstitial.OnShown();
    service.interstitial.OnClicked();
    service.rewardedVideo.OnRewarded("DefaultRewardedVideo");
    service.rewardedVideo.OnClicked();
    service.rewardedVideo.OnShowFailed("no video");
    service.rewardedVideo.OnClosed();
    menu.world.Run(1);
    EXPECT_EQ(calls, "DefaultRewardedVideo; no video; closed");
    // Four of the six callbacks count: shown and clicked for the interstitial, rewarded and
    // clicked for the video. The failure and the closing add no "ShowAd" event.
    EXPECT_EQ(EventsOnBackend("ShowAd").size(), 4u)
        << "the backend doesn't have the reports of one shown advertisement, one reward and two clicks";
}

TEST(Reports, ReachTheBackendWithTheirValues)
{
    MenuOfTest menu;
    AnalyticsManager::TrackCardPick(/*cardIndex=*/2, /*respinIndex=*/1, "booster_pack_premium_picker");
    using Level = AnalyticsManager::EventLevel;
    AnalyticsManager::LogCustomEvent("Chatter", Level::Verbose); // the configured level leaves it out
    menu.world.Run(1);
    // An assertion that ends the test, because the next line reads the first element.
    ASSERT_EQ(EventsOnBackend("CardPick").size(), 1u);
    const std::string pick = EventsOnBackend("CardPick")[0];
    // Searches for parts of the text, so further values and their order don't matter. For the
    // level and the trophies only the key is checked, as their values depend on the player.
    for (const char* value : {R"("key":"Card","value":"2")", R"("key":"Respin","value":"1")", R"("key":"level")",
                              R"("key":"trophies")", R"("key":"ipv6Only","value":"False")"})
        EXPECT_NE(pick.find(value), pick.npos) << value << " is missing in " << pick;
    constexpr int32_t EventId = 3; // any
    OstrelEvents::LogEvent(EventId, "home", "play", "tap");
    menu.world.Run(1);
    ASSERT_EQ(EventsOnBackend("Gui").size(), 1u);
    // The number and the three texts arrive joined by commas at the end of the last value.
    // Whatever stands before them in that value is left open.
    EXPECT_TRUE(EventsOnBackend("Gui")[0].ends_with(R"(,3,home,play,tap"}])")) << EventsOnBackend("Gui")[0];
    // "CardPick" was logged before this event and "Gui" after it, and both have arrived, so its
    // absence can't be a mere delay.
    EXPECT_TRUE(EventsOnBackend("Chatter").empty()) << "an event was sent that the configured level leaves out";
    EXPECT_FALSE(EventsOnBackend("TutorialFunnel").empty())
        << "the home page hasn't reported the tutorial's first step";
}

TEST(Marketing, GetsMatchesAndPurchases)
{
    // The template gives the manager readable tokens, so that the expected lists below show which
    // milestone was reported.
    const AuthoredFiles files{{"templates/reports.json", R"({"components": [{"type": "AnalyticsManager", "m_tokens": {
        "revenueEventToken": "revenue", "matchCompleteEventToken": "match", "played3GamesEventToken": "three",
        "played5GamesEventToken": "five", "played10GamesEventToken": "ten", "played30GamesEventToken": "thirty",
        "played10GamesFirstDayEventToken": "ten on first day"}}]})"}};
    World world;
    // One object serves as both services, which brings their events into a single list.
    const auto marketing = std::make_shared<MarketingOfTest>();
    AttributionService::Use(marketing);
    SocialKit::Use(marketing);
    AuthoredFiles::Make("reports");
    // `TutorialPlayed` isn't set yet, so this match counts as the tutorial, and today as the player's first day.
    AnalyticsManager::TrackStartGame(MatchFigures{});
    TWUserState& state = UserMethods::PlayerState();
    state.TutorialPlayed = true;

    using enum PlayerEndGameStatusProto;
    using Events = std::vector<std::string>;
    const auto expectAfterMatch = [&](int32_t number, PlayerEndGameStatusProto end, const Events& events) {
        // The number of matches is set by hand and the list emptied, so each call checks the
        // reports of one match alone, whatever came before.
        state.GamesPlayed = number;
        marketing->events.clear();
        AnalyticsManager::TrackCompleteGame(MatchFigures{}, end);
        EXPECT_EQ(marketing->events, events) << "after match " << number;
    };
    // The attribution service gets "match", the social service "CompleteGame". The social service counts a draw as a
    // win, the attribution service doesn't.
    expectAfterMatch(2, Lost, {"match didWin=False", "CompleteGame didWin=False"});
    // A milestone adds one event for each service: the token "three" for attribution and
    // "Played3Games" for the social service. Match 2 above is no milestone and adds none.
    expectAfterMatch(3, Won, {"match didWin=True", "CompleteGame didWin=True", "three", "Played3Games"});
    expectAfterMatch(5, Draw, {"match didWin=False", "CompleteGame didWin=True", "five", "Played5Games"});
    // The additional event of the first day goes to the attribution service only, so this list has
    // five entries instead of four.
    expectAfterMatch(10, Won,
                     {"match didWin=True", "CompleteGame didWin=True", "ten", "Played10Games", "ten on first day"});
    world.Step(Day / 1000); // now the first day is over, so "ten on first day" is no longer reported
    expectAfterMatch(10, Won, {"match didWin=True", "CompleteGame didWin=True", "ten", "Played10Games"});
    expectAfterMatch(30, Won, {"match didWin=True", "CompleteGame didWin=True", "thirty", "Played30Games"});

    marketing->events.clear();
    AnalyticsManager::TrackRevenueEvent({4.99, "SEK"});
    EXPECT_EQ(marketing->events, (Events{"revenue SEK=4.99", "Purchase SEK=4.99"}));
}
