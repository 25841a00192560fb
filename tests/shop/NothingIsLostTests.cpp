#include "connector/Times.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/support/CopiedFiles.h"
#include "tests/support/RandomShopper.h"

namespace {

using Moment = std::unique_ptr<const CopiedFiles>;

// Nearly broke, with rewards for the day's tasks to claim.
Moment BeginOfDay()
{
    ShopperOfTest menu({{1, 290}, {10, 165}, {11, 60}});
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

// A player whose game can be killed at any moment.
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
    // Packs that couldn't be finished are paid back some days after the next login.
    void ExpectNothingIsLost()
    {
        m_game->TakeWhatIsThere();
        for (int login = 0; login < 2 && RandomShopper::CountOpenPacks() > 0; ++login) {
            KillGame(4);
            m_game->TakeWhatIsThere();
        }
        m_game->CheckBooks();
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

TEST(NothingPaidIsLost, WhateverIsTouchedOnWhateverLine)
{
    for (int walk = 1; walk <= CountWalks() && !testing::Test::HasFailure(); ++walk) {
        SCOPED_TRACE("walk " + std::to_string(walk));
        Life life(BeginOfDay(), static_cast<uint32_t>(1000 * walk));
        for (int kill = 0; kill < 3; ++kill) {
            life.Game().Live(60);
            life.KillGame();
        }
        life.ExpectNothingIsLost();
    }
}

// Each copy of the files is a game that was killed at that moment.
TEST(NothingPaidIsLost, WheneverTheGameIsKilled)
{
    const size_t kills = CountWalks() > 1 ? 8 : 3;
    for (int walk = 1; walk <= CountWalks() && !testing::Test::HasFailure(); ++walk) {
        std::vector<Moment> moments;
        {
            Life life(BeginOfDay(), static_cast<uint32_t>(1000 * walk));
            while (moments.size() < kills) {
                life.Game().Live(15);
                moments.push_back(std::make_unique<CopiedFiles>(life.Game().world));
            }
        }
        for (size_t moment = 0; moment < moments.size(); ++moment) {
            SCOPED_TRACE("walk " + std::to_string(walk) + ", moment " + std::to_string(moment));
            Life(std::move(moments[moment]), 1).ExpectNothingIsLost();
        }
    }
}
