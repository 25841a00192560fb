#include "platform/log/Log.h"
#include "services/tournaments/TournamentHelper.h"
#include "tests/bots/PersonOfTest.h"
#include "tests/support/PlayerOfTest.h"

#include <benchmark/benchmark.h>

#include <array>
#include <string>

// Measures how far a player gets in tournaments, and what they win, if they meet only bots. Matches against the bots
// give the chance to win after each number of wins, and with these chances 2,000 runs are simulated. There is a
// benchmark for a player who aims at 15 points in a turn, and one for 30.

namespace {

constexpr int MatchesPerWins = 30; // played for each number of wins
constexpr int Runs = 2000;
constexpr int MaxWins = 12, MaxLosses = 3;

std::string SelectBot(int wins, int seed)
{
    static constexpr std::array StrongBots = {"storm_caller", "goldsmith", "corsair"};
    return wins < 6 ? "miller" : StrongBots[static_cast<size_t>(seed) % StrongBots.size()];
}

double MeasureWinChance(int wins, float aim)
{
    int won = 0;
    for (int seed = 0; seed < MatchesPerWins; ++seed) {
        BotMatch match(*AIBehaviour::Load(SelectBot(wins, seed)), seed, Language::en, /*tournamentWins=*/wins);
        const PersonOfTest person(match.client, aim);
        match.Play();
        const GameFlow& flow = *match.client.flow;
        won += flow.GetLocalPlayer().GetScore() >= flow.GetOpponentPlayer().GetScore(); // a draw counts as won
    }
    return static_cast<double>(won) / MatchesPerWins;
}

// Returns the coins for each number of wins in the tier "wood".
std::array<int, MaxWins + 1> GetPrizes()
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
        const std::array<int, MaxWins + 1> prizes = GetPrizes();
        std::array<double, MaxWins> chances;
        for (int wins = 0; wins < MaxWins; ++wins)
            chances[static_cast<size_t>(wins)] = MeasureWinChance(wins, aim);

        const World world;
        std::array<int, MaxWins + 1> reached{}; // how many runs had at least that many wins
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
