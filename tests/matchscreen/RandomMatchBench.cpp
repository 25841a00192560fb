#include "platform/log/Debug.h"
#include "platform/log/Log.h"
#include "tests/support/RandomMatch.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <iostream>

namespace {

// Reads a number from an environment variable.
uint32_t Setting(const char* name, uint32_t fallback)
{
    const char* text = std::getenv(name);
    return text ? static_cast<uint32_t>(std::stoul(text)) : fallback;
}

void PrintTrace(const Log::Capture& log)
{
    if (Setting("TRACE", 0) == 0) return;
    for (const std::string& line : log.Lines())
        std::cerr << line << "\n";
}

// Counts the turns after which two devices show different matches. The players touch at random, their connections break
// and their devices sleep. An iteration is a match. Environment variables: MATCHES is the number of matches,
// FIRST_MATCH the seed of the first one, and TRACE=1 prints the log of both devices.
void BothDevicesAgree(benchmark::State& state)
{
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    uint32_t seed = Setting("FIRST_MATCH", 1);
    int turns = 0, turnsWithDifferences = 0;
    std::array<int, ShownTurn::KindCount> differing{};
    for (auto _ : state) {
        const Log::Capture log;
        RandomMatches matches(seed);
        const std::vector<std::string> faults = matches.Play(/*disturbances=*/static_cast<double>(state.range(0)));
        for (const std::string& fault : faults)
            std::cerr << "match " << seed << ": " << fault << "\n";
        PrintTrace(log);
        turns += matches.turns;
        turnsWithDifferences += static_cast<int>(faults.size());
        for (size_t kind = 0; kind < differing.size(); ++kind)
            differing[kind] += matches.differing[kind];
        ++seed;
    }
    state.counters["turns"] = turns;
    state.counters["different"] = turnsWithDifferences;
    for (size_t kind = 0; kind < differing.size(); ++kind)
        state.counters[ShownTurn::Names[kind]] = differing[kind];
}

// Counts tiles and cards that aren't back in their resting state after boosters have animated them. An iteration is a
// match.
void EverythingComesToRest(benchmark::State& state)
{
    uint32_t seed = Setting("FIRST_MATCH", 1);
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    size_t restless = 0;
    for (auto _ : state) {
        const Log::Capture log;
        for (const std::string& fault :
             RandomMatches(seed).PlayAndFindDisplaced(/*disturbances=*/static_cast<double>(state.range(0)))) {
            std::cerr << "match " << seed << ": " << fault << "\n";
            ++restless;
        }
        PrintTrace(log);
        ++seed;
    }
    state.counters["restless"] = static_cast<double>(restless);
}
BENCHMARK(EverythingComesToRest)
    ->ArgName("disturbances")
    ->Arg(0)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(Setting("MATCHES", 1'000));

// Measures the longest frame while a tampered opponent or a broken room sends impossible states. An iteration is a
// match.
void ImpossibleStates(benchmark::State& state)
{
    uint32_t seed = Setting("FIRST_MATCH", 1);
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    int endless = 0;
    double longest = 0;
    for (auto _ : state) {
        const Log::Capture log;
        RandomMatches matches(seed);
        for (const std::string& fault : matches.Play(/*disturbances=*/1, /*impossibleShare=*/0.7)) {
            std::cerr << "match " << seed << ": " << fault << "\n";
            ++endless;
        }
        PrintTrace(log);
        longest = std::max({longest, matches.ann.longestFrame, matches.bob.longestFrame});
        ++seed;
    }
    state.counters["endless"] = endless;
    state.counters["longest_frame"] = longest * 1000;
}
BENCHMARK(ImpossibleStates)->Unit(benchmark::kMillisecond)->Iterations(Setting("MATCHES", 1'000));

BENCHMARK(BothDevicesAgree)
    ->ArgName("disturbances") // how often a connection breaks or a device sleeps, for each player in a match
    ->Arg(0)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(Setting("MATCHES", 5'000));

} // namespace
