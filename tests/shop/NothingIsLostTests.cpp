#include "connector/Times.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/support/CopiedFiles.h"
#include "tests/support/RandomShopper.h"

namespace {

// The files of a player at one moment, from which the game can start.
using Moment = std::unique_ptr<const CopiedFiles>;

// The player has little money, and can claim the rewards of the day's tasks.
Moment BeginOfDay()
{
    ShopperOfTest menu({{ShopperOfTest::Coins, 290}, {ShopperOfTest::Gems, 165}, {ShopperOfTest::Dust, 60}});
    TWUserState& state = UserMethods::PlayerState();
    state.ActiveChallenges = TWUserState::List{"lay_tiles:0:75:3", "long_daily_quest:0:0:0"};
    state.m_activeDailyChallenges.clear();
    state.GetActiveDailyChallenges();
    UserMethods::UpdatePlayerState();
    LocalPeers::Current().GetBackend()->GetPlayers().WriteDocument(
        UserMethods::Player()->userId, Players::PublicReadDocument, *UserMethods::Player()->publicClientReadState);
    menu.world.Run(2);
    return std::make_unique<CopiedFiles>(menu.world);
}

// A player who taps at random, and whose game can be killed at any moment.
class Life {
public:
    Life(Moment begin, uint32_t seed) : m_seed(seed), m_files(std::move(begin)) { Begin(0); }

    RandomShopper& Game() { return *m_game; }
    void KillGame(int daysUntilTheNext = 0)
    {
        auto files = std::make_unique<const CopiedFiles>(m_game->world);
        m_game.reset();
        m_files = std::move(files);
        ++m_seed;
        Begin(daysUntilTheNext);
    }
    // Finishes what the player has begun, then checks that the player has all that was paid for. The backend refunds
    // packs that can't be finished some days after the next login, so that the game starts up to twice for them.
    void ExpectNothingIsLost()
    {
        m_game->FinishRequestsAndViews();
        for (int login = 0; login < 2 && RandomShopper::CountOpenPacks() > 0; ++login) {
            KillGame(4);
            m_game->FinishRequestsAndViews();
        }
        m_game->ExpectSameAsBooks();
    }

private:
    void Begin(int days)
    {
        m_game =
            std::make_unique<RandomShopper>(m_files->folder, m_files->time + days * Times::MillisecondsPerDay, m_seed);
    }

    uint32_t m_seed;
    Moment m_files;
    std::unique_ptr<RandomShopper> m_game;
};

} // namespace

TEST(NothingPaidIsLost, WhateverThePlayerTapsOnABadConnection)
{
    for (int run = 1; run <= CountRandomRuns() && !testing::Test::HasFailure(); ++run) {
        SCOPED_TRACE("run " + std::to_string(run));
        Life life(BeginOfDay(), static_cast<uint32_t>(1000 * run));
        for (int kill = 0; kill < 3; ++kill) {
            life.Game().TapAtRandom(60);
            life.KillGame();
        }
        life.ExpectNothingIsLost();
    }
}

// Starting the game with a copy of its files is like killing it at the moment of the copy.
TEST(NothingPaidIsLost, WheneverTheGameIsKilled)
{
    const size_t kills = CountRandomRuns() > 1 ? 8 : 3;
    for (int run = 1; run <= CountRandomRuns() && !testing::Test::HasFailure(); ++run) {
        std::vector<Moment> moments;
        {
            Life life(BeginOfDay(), static_cast<uint32_t>(1000 * run));
            while (moments.size() < kills) {
                life.Game().TapAtRandom(15);
                moments.push_back(std::make_unique<CopiedFiles>(life.Game().world));
            }
        }
        for (size_t moment = 0; moment < moments.size(); ++moment) {
            SCOPED_TRACE("run " + std::to_string(run) + ", moment " + std::to_string(moment));
            Life(std::move(moments[moment]), 1).ExpectNothingIsLost();
        }
    }
}
