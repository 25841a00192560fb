/*
 * Checks the game's services against a local backend: saving the player's document, reading
 * settings, deriving levels, layouts and statistics, and choosing languages, times and names. The
 * services are called through static methods and share stored settings, the device, the clock and
 * the preferences, so a test first changes that state and then asks for a result. Tests that need
 * a player or the backend's own settings log in and step the world until an event arrives. Others
 * store settings of their own, and those about levels and layouts call Init afterwards, so that it
 * finds the new ones.
 */
#include "peers/LocalPeers.h"
#include "platform/device/RecordingDevice.h"
#include "platform/files/Preferences.h"
#include "platform/log/Log.h"
#include "platform/objects/SceneObject.h"
#include "platform/objects/Time.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/player/CommonHelper.h"
#include "services/player/UserMethods.h"
#include "services/settings/CommonMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "ui/texts/LanguageSelection.h"

#include <gtest/gtest.h>

using namespace OstrelConnector;

namespace {

class ServicesTest : public testing::Test {
protected:
    ServicesTest() { SceneObject::Create("Services").AddComponent<KestrinHost>(); }

    // Creates a player for this device on the backend and runs the world until the login is
    // reported. If that takes too long, the assertion only leaves this method, and the calling
    // test goes on.
    void LogIn()
    {
        LocalPeers::Current().GetBackend()->GetPlayers().Create(RecordingDevice::Current().id);
        bool isIn = false;
        Object listener;
        UserMethods::OnLogin().Add(&listener, [&](TarnwickUser&) { isIn = true; });
        ASSERT_TRUE(m_world.RunUntil([&] { return isIn; }, 1));
    }

    // Replaces the stored settings by ones with these documents and values only.
    void SetProperties(std::vector<Settings::SettingProperty> properties)
    {
        auto settings = std::make_shared<Settings>();
        settings->properties = std::move(properties);
        Methods::Persistence()->Put("client_settings", settings);
    }

    // Members are built before the constructor's body runs, so the host is added to a world that
    // already exists.
    World m_world;
};

} // namespace

// The document's version shows which saves were accepted: it stays 0 while nobody is logged in,
// reaches 2 after the two changes that follow the login, and is still 2 after a save with a
// foreign owner.
TEST_F(ServicesTest, DocumentsAreSavedOnlyForTheirOwner)
{
    Log::Capture log;
    EXPECT_TRUE(CommonHelper::IsTutorial());
    UserMethods::PlayerState().TutorialPlayed = true;
    UserMethods::UpdatePlayerState(); // is refused, as nobody is logged in
    EXPECT_TRUE(log.Contains("Trying to update state before its synced with loged in player"));
    EXPECT_EQ(UserMethods::PlayerState().Version, 0);

    LogIn();
    EXPECT_EQ(UserMethods::Player()->username, "auto1") << "the player's record wasn't stored at the login";
    int changes = 0;
    Object listener;
    UserMethods::OnPlayerStateChanged().Add(&listener, [&](const TWUserState&) { ++changes; });
    UserMethods::SetBoosters({"swap", "freeze", "bomb"});
    ASSERT_TRUE(m_world.RunUntil([&] { return changes == 2; }, 1)); // the first change has set the document's owner
    // Reads the copy on the backend, as the state in the game would contain the boosters even if
    // nothing had been sent.
    const auto document = LocalPeers::Current().GetBackend()->GetPlayers().ReadDocument(
        UserMethods::Player()->userId, "private_client_read_write_type");
    EXPECT_EQ(ReadJson<TWUserState>(*document)->SelectedBoosters->at(1), "freeze");

    UserMethods::PlayerState().Owner = 4711; // another player
    UserMethods::UpdatePlayerState();
    EXPECT_TRUE(log.Contains("Warning someone elses state"));
    EXPECT_EQ(UserMethods::PlayerState().Version, 2);
}

TEST_F(ServicesTest, SettingsForThisPlatformComeFirst)
{
    EXPECT_EQ(GameConfigMethods::GetGameConfig().tournamentUnlockedAtLevel, 5); // the default, without any settings
    SetProperties({{"GameConfig1", R"({"maxLevel":7,"levels":{"level":1,"deltaXP":5}})"},
                   {"GameConfig1@android", R"({"maxLevel":8})"},
                   {"broken", "{"},
                   {"list", "1,2"},
                   {"flag", "TRUE"}});
    EXPECT_EQ(GameConfigMethods::GetConfig().maxLevel, 7);
    EXPECT_EQ(GameConfigMethods::GetConfig().levels->size(), 1u) << "a single object must be read as a list";
    EXPECT_EQ(GameConfigMethods::GetConfig().linkDeviceCodeLength, 9); // the default
    // The settings stay as they are and Init isn't called. The next read prefers the entry with
    // "@android", so 7 becomes 8.
    RecordingDevice::Current().platform = "android";
    EXPECT_EQ(GameConfigMethods::GetConfig().maxLevel, 8);
    // Values needn't be strict JSON: a list may lack its brackets, and a flag may be in capitals.
    // A name that isn't there gives the caller's default.
    EXPECT_EQ(CommonMethods::GetClientProperty("list", std::vector<int32_t>()), (std::vector<int32_t>{1, 2}));
    EXPECT_TRUE(CommonMethods::GetClientProperty("flag", false));
    EXPECT_EQ(CommonMethods::GetClientProperty("none", 3), 3);
    Log::Capture log;
    // The lone brace can't be parsed, so the caller's default with level 4 comes back and the log
    // names the setting.
    EXPECT_EQ(CommonMethods::GetClientProperty("broken", LevelConfig{.level = 4}).level, 4);
    EXPECT_TRUE(log.Contains("the setting broken can't be read"));
}

TEST_F(ServicesTest, SettingsBringTheConfiguration)
{
    int received = 0;
    Object listener;
    // Added before the login, so that no report of the configuration can be missed and the count
    // of 1 is exact.
    GameConfigMethods::OnGameConfigReceive().Add(&listener, [&] { ++received; });
    LogIn();
    ASSERT_TRUE(m_world.RunUntil(&GameConfigMethods::IsConfigReceived, 1));
    EXPECT_EQ(received, 1);
    // So much experience lies beyond the table, where the level stops at the highest one.
    EXPECT_EQ(GameConfigMethods::GetLevelForExperience(1'000'000), GameConfigMethods::GetGameConfig().maxLevel);
    EXPECT_EQ(UserMethods::Player()->GetNextLevel(), 1); // before the tutorial is over, players have level 0
    EXPECT_LE(CommonMethods::GetSettings()->timestamp, Time::UtcNow());
}

TEST_F(ServicesTest, LevelsFollowTheTable)
{
    SetProperties({{"GameConfig1", R"({"maxLevel":3,"levels":[{"level":1,"deltaXP":100},{"level":2,"deltaXP":200},)"
                                   R"({"level":3,"deltaXP":300}],"lockedContent":[{"item":"bomb","level":2},)"
                                   R"({"item":"bomb","level":3}]})"}});
    GameConfigMethods::Init();
    // deltaXP is what a player has to gain within a level. Level 1 covers 0 to 99, level 2 covers
    // 100 to 299, and level 3 begins at 100 + 200 = 300. It is the last, so 1000 still gives 3.
    const std::pair<int, int> levels[] = {{0, 1}, {99, 1}, {100, 2}, {300, 3}, {1000, 3}};
    for (const auto& [experience, level] : levels)
        EXPECT_EQ(GameConfigMethods::GetLevelForExperience(experience), level) << experience;
    // The limit of level 3 is the sum of the whole table: 100 + 200 + 300 = 600.
    EXPECT_EQ(GameConfigMethods::GetLevelConfigForLevel(9).maxXp, 600) << "a level that is too high must count as 3";
    EXPECT_EQ(GameConfigMethods::GetLevelConfigForLevel(-1).level, 1);
    // Of the two entries for the bomb, the one with level 2 counts. It is both the first and the
    // lower one.
    EXPECT_EQ(GameConfigMethods::GetLevelForLockedContent("bomb"), 2);
    EXPECT_EQ(GameConfigMethods::GetLevelForLockedContent("swap"), -1); // always open
}

TEST_F(ServicesTest, TheGamesVersionDeterminesTheLayoutOfTheDocument)
{
    const char* const rising = R"({"versionsUpdatingPlayerState":[{"versionNumber":"1.0.0","userStateVersion":2},)"
                               R"({"versionNumber":"2.0.0","userStateVersion":3}]})";
    const char* const falling = R"({"versionsUpdatingPlayerState":[{"versionNumber":"2.0.0","userStateVersion":3},)"
                                R"({"versionNumber":"1.0.0","userStateVersion":2}]})";
    // Of the entries whose version isn't later than the game's, the last in the list counts. If there is none,
    // the layout is 1.
    const std::tuple<const char*, const char*, int> cases[] = {
        {rising, "1.5.0", 2}, {rising, "2.1.0", 3}, {rising, "0.9", 1}, {rising, "1.10", 2}, {falling, "2.1.0", 2}};
    // For 2.1.0 both entries qualify, so the order of the list decides: rising ends with layout 3,
    // falling with layout 2. The versions 0.9 and 1.10 show that the third number may be left out.
    for (const auto& [config, version, layout] : cases) {
        SetProperties({{"GameConfig1", config}});
        GameConfigMethods::Init();
        // Set after Init, so the game's version has to be compared when the layout is asked for,
        // not when the settings are read.
        Methods::QueueExecutor()->Version = version;
        EXPECT_EQ(TWUserState::GetPlayerStateVersion(), layout) << version;
    }
}

TEST_F(ServicesTest, StatisticsAreReadFromTheirStoredForm)
{
    TWUserState state{.GamesPlayed = 5, .GamesWon = 2, .GamesDraw = 1, .AccumulatedScore = 104};
    // 104 / 5 is 20.8. Of the 5 games, 2 were won and 1 was a draw, which leaves 2 lost. Without
    // any games the average is 0.
    EXPECT_EQ(state.AverageScore(), 20); // rounded down
    EXPECT_EQ(state.GamesLost(), 2);
    EXPECT_EQ(TWUserState().AverageScore(), 0);

    // Entries that can't be read are left out.
    state.BoosterUsageStats = {"3,bomb", "5,anchor", "many,muse", "muse", "3,anchor"};
    // The most used come first. With equal counts the order is that of the names, so anchor
    // precedes bomb although it was stored later. Both entries for anchor are kept.
    EXPECT_EQ(state.GetAllBoosterUsageStats(), (std::vector<BoosterUsage>{{5, "anchor"}, {3, "anchor"}, {3, "bomb"}}));
    EXPECT_EQ(state.GetBoosterUsage("bomb")->UsedInGames, 3);
    EXPECT_EQ(state.FavouriteBooster()->BoosterId, "anchor");
    EXPECT_FALSE(TWUserState().FavouriteBooster());

    state.SetTournamentHighestWins({{7, "spring"}});
    // Here the name is stored before the number, while the booster entries above have the number
    // first.
    EXPECT_EQ(state.TournamentHighestWins, TWUserState::List{"spring,7"});
    EXPECT_EQ(state.ConvertedTournamentHighestWins().at(0).highestWin, 7);

    EXPECT_FALSE(state.HasUserUnlimitedEnergy());
    // In ticks of 100 nanoseconds since the year 1.
    constexpr int64_t Year1970 = 621'355'968'000'000'000, Millisecond = 10'000, Minute = 60'000 * Millisecond;
    // The clock counts milliseconds since 1970, so it is converted to ticks and moved to the year
    // 1. The energy then ends one minute from now, and running the world for 61 seconds passes
    // that end.
    state.UnlimitedEnergyTimestamp = Year1970 + Time::UtcNow() * Millisecond + Minute;
    EXPECT_TRUE(state.HasUserUnlimitedEnergy());
    m_world.Run(61);
    EXPECT_FALSE(state.HasUserUnlimitedEnergy());
    EXPECT_LT(state.UnlimitedEnergyEnds(), 0); // the time that is left
}

TEST(LanguageSelection, FollowsTheCountryBeforeTheLanguage)
{
    World world;
    // "fi_SE" and "de_FR" follow their country. "es" has no country, so its language counts.
    // "pt_BR" and the empty text match nothing and give English.
    const std::pair<const char*, Language> locales[] = {{"sv_FI", Language::sv}, {"fi_SE", Language::sv},
                                                        {"de_FR", Language::fr}, {"pt_BR", Language::en},
                                                        {"es", Language::es},    {"", Language::en}};
    for (const auto& [locale, language] : locales)
        EXPECT_EQ(LanguageSelection::GetLanguageFromString(locale), language) << locale;
    EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::en);
    LanguageSelection::SetAppLanguage(Language::fr);
    EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::fr);
    // A stored value has to match exactly: capitals, a longer word or a number aren't taken for a
    // language, and English is used instead.
    for (const char* damaged : {"FR", "french", "2"}) {
        Preferences::Current().Set("appLanguage", damaged);
        EXPECT_EQ(LanguageSelection::GetAppLanguage(), Language::en) << damaged;
    }
}

TEST_F(ServicesTest, TimesAreConvertedAndCurrenciesHaveNames)
{
    // The device's clock and the settings' timestamp are far apart, so each result shows which of
    // them was used.
    Time::SetUtcNow(1'000);
    auto settings = std::make_shared<Settings>();
    settings->timestamp = 5'000'000; // the backend's time
    Methods::Persistence()->Put("client_settings", settings);
    EXPECT_EQ(CommonHelper::GetCurrentServerTime(), 5'000'000);
    Preferences::Current().Set("forceLocalTime", 1); // testers use the device's time
    EXPECT_EQ(CommonHelper::GetCurrentServerTime(), 1'000);
    constexpr int64_t Summer = 1'719'800'000'000;
    // The offset is asked for the same moment that is converted, as it can differ between summer
    // and winter.
    EXPECT_EQ(CommonHelper::TimestampInMilliSecondsLocalTime(Summer), Summer + CommonHelper::GetLocalOffset(Summer));
    EXPECT_EQ(CommonHelper::GetCurrencyString("11"), "*tooltip.blue_gems_title*")
        << "a text must show its key while no language is loaded";
    EXPECT_EQ(CommonHelper::GetCurrencyString("2"), "");
}
