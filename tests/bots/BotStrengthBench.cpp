/*
 * Registers one benchmark for each bot and four for tournaments, which all run `Measure`. Each
 * iteration is a whole match, whose moves are added up and turned into averages when the loop
 * ends.
 */
#include "platform/log/Log.h"
#include "tests/bots/PersonOfTest.h"

#include <benchmark/benchmark.h>

// Measures how strong the bots are, in whole matches against a `PersonOfTest`. A row is a bot; the weak ones come
// first.

namespace {

void Measure(benchmark::State& state, const std::string& bot, int tournamentWins)
{
    double points = 0, letters = 0, words = 0, seconds = 0, turns = 0, won = 0, matches = 0;
    const Log::Capture log;
    for (auto _ : state) {
        // The number of finished matches is the seed, so every row plays the same seeds, 0 to 59.
        BotMatch match(*AIBehaviour::Load(bot), static_cast<int>(matches), Language::en, tournamentWins);
        // Must exist before `Play`, since its constructor sets the handler that plays the client's
        // turns.
        PersonOfTest person(match.client);
        match.Play();
        for (const BotMatch::Move& move : match.moves) {
            if (move.isOwn) continue;
            ++turns;
            points += move.score;
            seconds += move.time;
            // Turns without a word lower the points but not the letters: with 20 letters in 5
            // turns, one of them passed, the averages divide by 5 and by 4.
            words += !move.word.empty();
            letters += static_cast<double>(move.word.size());
        }
        const GameFlow& flow = *match.client.flow;
        // A draw doesn't count as won.
        won += flow.GetOpponentPlayer().GetScore() > flow.GetLocalPlayer().GetScore();
        ++matches;
    }
    state.counters["points"] = points / turns;
    state.counters["letters"] = letters / words;
    state.counters["seconds"] = seconds / turns;
    state.counters["won"] = won / matches;
}

// Registers the benchmarks before `main` runs.
const int s_registered = [] {
    for (const char* bot : {"second_match", "third_match", "beachcomber", "gardener", "ferryman", "lamplighter",
                            "miller", "cartographer", "harbour_master", "storm_caller", "goldsmith", "corsair"})
        benchmark::RegisterBenchmark((std::string("Bot/") + bot).c_str(), Measure, bot, BotMatch::NoTournament)
            ->Iterations(60);
    constexpr int StrongBotsFrom = 6; // wins in the tournament
    // 5 and 9 lie on either side of the limit, so the first two rows measure "miller" and the last
    // two "corsair".
    for (const int wins : {0, 5, 9, 11})
        benchmark::RegisterBenchmark(("Bot/tournament_after_wins:" + std::to_string(wins)).c_str(), Measure,
                                     wins < StrongBotsFrom ? "miller" : "corsair", wins)
            ->Iterations(60);
    return 0;
}();

} // namespace
