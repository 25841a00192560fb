/*
 * Checks the authored bots and how one of them is chosen to suit the player's progress, level,
 * cards and tournament wins. The tests set the player's state first and then draw a bot through
 * `SelectNewBot`, which resets the manager, because a selected bot is otherwise kept. Where the
 * choice is random, a test draws many bots and looks at the whole sample, and the fixed seed in
 * the constructor makes that sample repeatable. Further tests cover the bots' names and thinking
 * times.
 */
#include "connector/Settings.h"
#include "platform/files/Preferences.h"
#include "platform/objects/Random.h"
#include "platform/objects/World.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "services/boosters/BoosterLoader.h"
#include "services/bots/AIBehaviourManager.h"
#include "services/player/UserMethods.h"
#include "services/settings/GameConfigMethods.h"
#include "tests/support/AuthoredFiles.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

namespace {

class Bots : public testing::Test {
protected:
    Bots()
    {
        SceneObject::Create("services").AddComponent<KestrinHost>();
        // Without a fixed seed, the counts and the sets of seen bots below could differ from run
        // to run.
        Random::Seed(5);
        // Otherwise the manager would offer the guide of the first matches instead of a normal
        // bot.
        UserMethods::PlayerState().TutorialPlayed = true;
    }

    // Also sets the game's levels: each takes ten points.
    static void SetLevel(int32_t level)
    {
        // With ten points for each level, a player reaches level n with 10 * (n - 1) points, so
        // level 5 means 40. The settings are stored before `Init` is called, so that it finds the
        // new levels.
        GameConfig config;
        config.levels = std::vector<LevelConfig>();
        for (int32_t i = 1; i <= 30; ++i)
            config.levels->push_back({.level = i, .deltaXP = 10});
        auto settings = std::make_shared<OstrelConnector::Settings>();
        settings->properties = {{{"GameConfig1", WriteJson(config)}}};
        Methods::Persistence()->Put("client_settings", settings);
        GameConfigMethods::Init();

        auto player = std::make_shared<TarnwickUser>();
        player->publicClientReadState = WriteJson(TWPublicUserState{.userExperience = 10 * (level - 1)});
        UserMethods::PersistPlayer(player);
    }
    // The reset forces a new choice. Without it the manager would return the bot that is already
    // selected, whatever cards are passed.
    AIBehaviour& SelectNewBot(const std::vector<std::string>& boosters = {})
    {
        manager.ResetAIBehaviour();
        return manager.GetSelectedAIBehaviour(boosters);
    }
    // Returns how many of 200 selected bots are strong ones, which can be told by their cards. `boosters`: the player's
    // cards.
    int CountStrongBots(const std::vector<std::string>& boosters)
    {
        int count = 0;
        for (int i = 0; i < 200; ++i) {
            const auto cards = SelectNewBot(boosters).GetSelectedBoosters();
            // The comparison adds 0 or 1, so a bot counts if its cards equal those of one of the
            // three strong bots.
            for (const char* name : {"storm_caller", "goldsmith", "corsair"})
                count += cards == AIBehaviour::Load(name)->GetSelectedBoosters();
        }
        return count;
    }

    // Members are built in this order, so the world exists before the manager's object is made.
    // The constructor's body runs after both.
    World world;
    AIBehaviourManager& manager = *AuthoredFiles::Make("bots").GetComponent<AIBehaviourManager>();
};

} // namespace

// Goes through the files in the bots folder and collects the cards that a bot holds or that its
// script names. The set makes a card that several bots use be looked up once.
TEST_F(Bots, AreAuthoredWithCardsThatExist)
{
    const BoosterLoader& boosters = *AuthoredFiles::Make("booster_loader").GetComponent<BoosterLoader>();
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(Resources::Folder() / "bots")) {
        // Subfolders are skipped, and the iterator doesn't enter them.
        if (!entry.is_regular_file()) continue;
        const auto bot = AIBehaviour::Load(entry.path().stem().string());
        // Asserts, because the following lines dereference the bot.
        ASSERT_TRUE(bot) << entry.path();
        names.insert(bot->m_selectedBoosters.begin(), bot->m_selectedBoosters.end());
        // A bot may take its social behaviour from another bot, whose file must then exist too.
        if (!bot->m_socialBehavior.empty()) EXPECT_TRUE(AIBehaviour::Load(bot->m_socialBehavior)) << entry.path();
        for (const AIEvent& event : bot->m_AiEvents)
            for (const AIAction& action : event.m_actions)
                if (!action.m_boosterValue.empty()) names.insert(action.m_boosterValue);
    }
    for (const std::string& name : names)
        EXPECT_TRUE(boosters.GetBoosterWithName(name)) << name;
}

// The unplayed tutorial takes precedence, then the remaining introductory games, and the normal
// choice comes last. The guide has the same name in the first two cases but a different
// difficulty.
TEST_F(Bots, AreTheGuideInThePlayersFirstMatches)
{
    TWUserState& state = UserMethods::PlayerState();
    constexpr const char* Guide = "Tiler";
    state.TutorialPlayed = false;
    EXPECT_EQ(SelectNewBot().GetName(), Guide);
    // Asks without a reset, so it gets the same bot whose name was checked just before.
    EXPECT_EQ(manager.GetSelectedAIBehaviour().GetDifficulty(), AIBehaviour::AIDifficulty::Tutorial);
    state.TutorialPlayed = true;
    state.IntroGamesCount = 1; // left to play
    EXPECT_EQ(SelectNewBot().GetName(), Guide);
    EXPECT_EQ(manager.GetSelectedAIBehaviour().GetDifficulty(), AIBehaviour::AIDifficulty::Normal);
    state.IntroGamesCount = 0;
    EXPECT_NE(SelectNewBot().GetName(), Guide);
}

// A selected bot keeps its identity and its user until the reset, even if the player's cards
// change meanwhile.
TEST_F(Bots, StayTheSameUntilTheyAreReset)
{
    AIBehaviour& bot = SelectNewBot();
    // Marks the selected bot as used. The fifty new choices below make it likely that the same
    // authored bot comes up again, and its count must then be 0, so the selection must not write
    // through to the authored data.
    bot.GetAIEvents().at(0).m_timesExecuted = 9; // as after a match
    const auto user = bot.GetAITarnwickUser();
    EXPECT_EQ(&manager.GetSelectedAIBehaviour({"sunrise"}), &bot) << "other cards of the player have changed the bot";
    EXPECT_EQ(bot.GetAITarnwickUser(), user);
    EXPECT_EQ(user->username, bot.GetName());
    EXPECT_LT(user->GetPublicReadWriteUserState().trophies, 50) << "the bot has far more trophies than the player";
    for (int i = 0; i < 50; ++i)
        for (const AIEvent& event : SelectNewBot().GetAIEvents())
            EXPECT_EQ(event.m_timesExecuted, 0) << "a match has changed the authored script";
}

// Compares sets, so a missing difficulty fails as much as an unexpected one. A hundred draws give
// each difficulty of the level a fair chance to appear.
TEST_F(Bots, SuitThePlayersLevel)
{
    using enum AIBehaviour::AIDifficulty;
    const std::map<int32_t, std::set<AIBehaviour::AIDifficulty>> expected = {
        {4, {Normal}}, {5, {Normal, Better, Hard}}, {10, {Better, Hard, WordNinja}}, {20, {Hard, WordNinja}}};
    for (const auto& [level, difficulties] : expected) {
        SetLevel(level);
        // Makes sure that `SetLevel` has worked, because the samples below would otherwise be
        // compared for the wrong level.
        ASSERT_EQ(UserMethods::Player()->GetLevel(), level);
        std::set<AIBehaviour::AIDifficulty> seen;
        for (int i = 0; i < 100; ++i) {
            const AIBehaviour& bot = SelectNewBot();
            constexpr int32_t NoTrophies = 0;
            EXPECT_TRUE(bot.Suits(level, NoTrophies));
            seen.insert(bot.GetDifficulty());
        }
        EXPECT_EQ(seen, difficulties) << "at level " << level;
    }
}

// Strength is measured as a share of 200 draws: powerful cards must more than double it, and six
// wins in a tournament must raise it to the whole sample.
TEST_F(Bots, AreStrongerForPowerfulCardsAndLateInTournaments)
{
    const int withoutCards = CountStrongBots(/*boosters=*/{});
    // With a baseline of 0, a single strong bot would be enough to pass the next check.
    EXPECT_GT(withoutCards, 0);
    EXPECT_GT(CountStrongBots({"sunrise", "raven", "muse"}), 2 * withoutCards);
    // Set up after the first two counts, which must be taken outside a tournament.
    auto& host = SceneObject::Create("host").AddComponent<OstrelRTP::RtpHost>();
    host.CurrentGameType = OstrelRTP::GameType::Tournament;
    UserMethods::PlayerState().TournamentWins = 6;
    EXPECT_EQ(CountStrongBots(/*boosters=*/{}), 200) << "not all bots are strong ones";
}

TEST_F(Bots, NeverHaveTheSameNameTwiceInARow)
{
    // Nine empty profiles are enough, as this part looks at the stored index and not at the names.
    // The indices run from 0 to 8.
    const BotProfiles nine{.m_botProfiles = std::vector<BotProfile>(9)};
    Preferences::Current().Set("botIndex", int64_t{8}); // the last profile was used
    nine.GetRandomProfile();
    // After index 8 the choice must wrap around to the start of the list. The limit of 1 leaves
    // room for index 0 or 1.
    EXPECT_LE(Preferences::Current().Get("botIndex", int64_t{-1}), 1)
        << "after the last profile, the first ones must follow";
    std::string last;
    for (int i = 0; i < 100; ++i) {
        const std::string name = SelectNewBot().GetName();
        EXPECT_NE(name, last);
        last = name;
    }
}

// The drawn times must include both limits exactly and more than ten different values. Whole
// seconds from 18 to 22 would give just five, so fractions are needed as well.
TEST_F(Bots, ThinkWithinTheirTimeLimits)
{
    AIBehaviour bot;
    bot.m_minimumTurnTime = 18;
    bot.m_maximumTurnTime = 22;
    std::set<float> times;
    for (int i = 0; i < 100; ++i)
        times.insert(bot.GetTurnTime());
    // The set is sorted, so its first element is the shortest time and its last one the longest.
    EXPECT_EQ(*times.begin(), 18);
    EXPECT_EQ(*times.rbegin(), 22);
    EXPECT_GT(times.size(), 10u);
    // Without randomizing, the time is the minimum and not, for example, the middle of the range.
    bot.m_randomizeTime = false;
    EXPECT_EQ(bot.GetTurnTime(), 18);
}
