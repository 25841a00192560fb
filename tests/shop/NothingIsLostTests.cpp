#include "connector/Times.h"
#include "platform/text/Guid.h"
#include "tests/shop/ShopperOfTest.h"
#include "tests/support/RandomShopper.h"

#include <cstdlib>

namespace {

using Folder = std::filesystem::path;

constexpr const char* WalksVariable = "TARNWICK_TEST_WALKS"; // a long run: 100

// The files of a player as they are in the middle of whatever the game is doing: it could have been killed now.
class Files {
public:
    explicit Files(const World& world) : m_time(Time::UtcNow())
    {
        std::filesystem::copy(world.DataFolder(), m_folder, std::filesystem::copy_options::recursive);
    }
    ~Files() { std::filesystem::remove_all(m_folder); }
    Files(const Files&) = delete;
    Files& operator=(const Files&) = delete;

    std::unique_ptr<RandomShopper> Begin(uint32_t seed, int days = 0) const
    {
        return std::make_unique<RandomShopper>(m_folder, m_time + days * Times::MillisecondsPerDay, seed);
    }

private:
    const Folder m_folder = std::filesystem::temp_directory_path() / NewGuid();
    const int64_t m_time;
};

using Moment = std::unique_ptr<const Files>;

// Nearly broke, with rewards for the day's tasks to claim.
Moment BeginOfDay()
{
    ShopperOfTest menu({{1, 290}, {10, 165}, {11, 60}});
    TWUserState& state = UserMethods::PlayerState();
    state.ActiveChallenges = TWUserState::List{"lay_tiles:0:75:3", "long_daily_quest:0:0:0"};
    state.m_activeDailyChallenges.clear();
    state.GetActiveDailyChallenges();
    UserMethods::UpdatePlayerState();
    menu.world.Run(2);
    return std::make_unique<Files>(menu.world);
}

// A player whose game can be killed at any moment.
class Life {
public:
    Life(Moment begin, uint32_t seed) : m_seed(seed), m_files(std::move(begin)), m_game(m_files->Begin(seed)) {}

    RandomShopper& Game() { return *m_game; }
    void KillGame(int daysUntilTheNext = 0)
    {
        auto files = std::make_unique<const Files>(m_game->world);
        m_game.reset();
        m_files = std::move(files);
        m_game = m_files->Begin(++m_seed, daysUntilTheNext);
    }
    // What nobody could finish is paid back some days after the next login.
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
    uint32_t m_seed;
    Moment m_files;
    std::unique_ptr<RandomShopper> m_game;
};

int CountWalks()
{
    const char* wanted = std::getenv(WalksVariable);
    return wanted ? std::atoi(wanted) : 1;
}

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
                moments.push_back(std::make_unique<Files>(life.Game().world));
            }
        }
        for (size_t moment = 0; moment < moments.size(); ++moment) {
            SCOPED_TRACE("walk " + std::to_string(walk) + ", moment " + std::to_string(moment));
            Life(std::move(moments[moment]), 1).ExpectNothingIsLost();
        }
    }
}
