#include "platform/log/Log.h"
#include "services/tournaments/TournamentHelper.h"
#include "tests/bots/PersonOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <benchmark/benchmark.h>

#include <array>
#include <string>

// What tournaments bring to a person who meets nobody but bots: matches tell the chance to win after each number of
// wins, and 2,000 runs are drawn from these. A row is a person, by the points that they aim at in a turn.

namespace {

constexpr int Matches = 30; // for each number of wins
constexpr int Runs = 2000;
constexpr int MaxWins = 12, MaxLosses = 3;

std::string OpponentAfter(int wins, int seed)
{
    static constexpr std::array Strong = {"storm_caller", "goldsmith", "corsair"};
    return wins < 6 ? "miller" : Strong[static_cast<size_t>(seed) % Strong.size()];
}

double ChanceAfter(int wins, float aim)
{
    int won = 0;
    for (int seed = 0; seed < Matches; ++seed) {
        BotMatch match(*AIBehaviour::Load(OpponentAfter(wins, seed)), seed, Language::en, wins);
        const PersonOfTest person(match.client, aim);
        match.Play();
        const GameFlow& flow = *match.client.flow;
        won += flow.GetLocalPlayer().GetScore() >= flow.GetOpponentPlayer().GetScore(); // a draw counts as won
    }
    return static_cast<double>(won) / Matches;
}

// Of the lake cup's tier of wood.
std::array<int, MaxWins + 1> Prizes()
{
    PlayerOfTest player;
    std::array<int, MaxWins + 1> prizes{};
    for (const auto& tournament : TournamentMethods::GetAllTournaments())
        for (const TournamentTier& tier : tournament->tournamentTiers)
            for (int wins = 1; tier.id == "wood" && wins <= MaxWins; ++wins)
                prizes[static_cast<size_t>(wins)] =
                    TournamentHelper::GetRewardsForTier(tier, wins)->front().m_totalAmount;
    return prizes;
}

void Measure(benchmark::State& state, float aim)
{
    const Log::Capture log;
    for (auto _ : state) {
        const std::array<int, MaxWins + 1> prizes = Prizes();
        std::array<double, MaxWins> chances;
        for (int wins = 0; wins < MaxWins; ++wins)
            chances[static_cast<size_t>(wins)] = ChanceAfter(wins, aim);

        const World world;
        std::array<int, MaxWins + 1> reached{};
        double coins = 0, matches = 0;
        for (int run = 0; run < Runs; ++run) {
            int wins = 0;
            for (int losses = 0; wins < MaxWins && losses < MaxLosses; ++matches)
                ++(Random::Fraction() < chances[static_cast<size_t>(wins)] ? wins : losses);
            for (int passed = 0; passed <= wins; ++passed)
                ++reached[static_cast<size_t>(passed)];
            coins += prizes[static_cast<size_t>(wins)];
        }
        for (const int wins : {3, 6, 9, 12})
            state.counters["reach_" + std::to_string(wins)] = 1.0 * reached[static_cast<size_t>(wins)] / Runs;
        state.counters["first_match"] = chances.front();
        state.counters["matches"] = matches / Runs;
        state.counters["coins"] = coins / Runs;
    }
}

const int s_registered = [] {
    for (const int aim : {15, 30})
        benchmark::RegisterBenchmark(("Runs/aims_at:" + std::to_string(aim)).c_str(), Measure, static_cast<float>(aim))
            ->Iterations(1);
    return 0;
}();

} // namespace
