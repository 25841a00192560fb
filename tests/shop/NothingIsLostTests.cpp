#include "connector/Times.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/support/CopiedFiles.h"
#include "tests/support/RandomShopper.h"

namespace {

// The files of a player at one moment, from which the game can start.
using Snapshot = std::unique_ptr<const CopiedFiles>;

// Returns the files of a player who has little money, and can claim the reward of the daily challenge.
Snapshot MakeFirstSnapshot()
{
    ShopperOfTest menu({{ShopperOfTest::Coins, 290}, {ShopperOfTest::Gems, 165}, {ShopperOfTest::Dust, 60}});
    TWUserState& state = UserMethods::PlayerState();
    // Each challenge has its name, the time of its end, the progress, and the matches that were played for it.
    // `lay_tiles` asks for 60 tiles, so its reward is due.
    state.ActiveChallenges = TWUserState::List{"lay_tiles:0:75:3", "long_daily_quest:0:0:0"};
    state.m_activeDailyChallenges.clear();
    state.GetActiveDailyChallenges(); // reads `ActiveChallenges` anew
    UserMethods::UpdatePlayerState();
    // The next login reads the player's level from the backend.
    LocalPeers::Current().GetBackend()->GetPlayers().WriteDocument(
        UserMethods::Player()->userId, Players::PublicReadDocument, *UserMethods::Player()->publicClientReadState);
    menu.world.Run(2);
    return std::make_unique<CopiedFiles>(menu.world);
}

// A game whose player taps at random, and which can be killed at any moment.
class KillableGame {
public:
    KillableGame(Snapshot files, uint32_t seed) : m_seed(seed), m_files(std::move(files)) { Start(/*daysLater=*/0); }

    RandomShopper& GetShopper() { return *m_game; }
    // Kills the game, then starts it again with the files that it has left.
    void Restart(int daysLater = 0)
    {
        auto files = std::make_unique<const CopiedFiles>(m_game->world);
        m_game.reset();
        m_files = std::move(files);
        ++m_seed;
        Start(daysLater);
    }
    // Finishes what the player has begun, then checks that the player has all that was paid for. A pack that
    // can't be finished is refunded some days after a login has found it open: this takes up to two more starts.
    void ExpectNothingIsLost()
    {
        m_game->FinishRequestsAndViews();
        for (int login = 0; login < 2 && RandomShopper::CountOpenPacks() > 0; ++login) {
            Restart(/*daysLater=*/4);
            m_game->FinishRequestsAndViews();
        }
        m_game->ExpectSameAsBooks();
    }

private:
    void Start(int daysLater)
    {
        m_game = std::make_unique<RandomShopper>(m_files->folder, m_files->time + daysLater * Times::MillisecondsPerDay,
                                                 m_seed);
    }

    uint32_t m_seed;
    Snapshot m_files;
    std::unique_ptr<RandomShopper> m_game;
};

} // namespace

TEST(NothingPaidIsLost, WhateverThePlayerTapsOnABadConnection)
{
    for (int run = 1; run <= CountRandomRuns() && !testing::Test::HasFailure(); ++run) {
        SCOPED_TRACE("run " + std::to_string(run));
        KillableGame game(MakeFirstSnapshot(), static_cast<uint32_t>(1000 * run));
        for (int kill = 0; kill < 3; ++kill) {
            game.GetShopper().TapAtRandom(60);
            game.Restart();
        }
        game.ExpectNothingIsLost();
    }
}

// Starting the game with a copy of its files is like killing it at the moment of the copy.
TEST(NothingPaidIsLost, WheneverTheGameIsKilled)
{
    const size_t snapshotsOfEachRun = CountRandomRuns() > 1 ? 8 : 3;
    for (int run = 1; run <= CountRandomRuns() && !testing::Test::HasFailure(); ++run) {
        std::vector<Snapshot> snapshots;
        {
            KillableGame game(MakeFirstSnapshot(), static_cast<uint32_t>(1000 * run));
            while (snapshots.size() < snapshotsOfEachRun) {
                game.GetShopper().TapAtRandom(15);
                snapshots.push_back(std::make_unique<CopiedFiles>(game.GetShopper().world));
            }
        }
        for (size_t i = 0; i < snapshots.size(); ++i) {
            SCOPED_TRACE("run " + std::to_string(run) + ", snapshot " + std::to_string(i));
            constexpr uint32_t Seed = 1; // any will do, as nobody taps at random any more
            KillableGame(std::move(snapshots[i]), Seed).ExpectNothingIsLost();
        }
    }
}
