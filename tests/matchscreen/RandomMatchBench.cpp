#include "platform/log/Debug.h"
#include "platform/log/Log.h"
#include "tests/support/RandomMatch.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <iostream>

namespace {

uint32_t Setting(const char* name, uint32_t otherwise)
{
    const char* text = std::getenv(name);
    return text ? static_cast<uint32_t>(std::stoul(text)) : otherwise;
}

void PrintTrace(const Log::Capture& log)
{
    if (Setting("TRACE", 0) == 0) return;
    for (const std::string& line : log.Lines())
        std::cerr << line << "\n";
}

// How often two devices show different matches: people who touch at random, on lines that break, at devices that sleep.
// An iteration is a match; MATCHES says how many, and FIRST_MATCH from which one on. With TRACE=1 both devices tell how
// it went.
void BothDevicesAgree(benchmark::State& state)
{
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    uint32_t seed = Setting("FIRST_MATCH", 1);
    int turns = 0, turnsWithDifferences = 0;
    std::array<int, ShownTurn::KindCount> differing{};
    for (auto _ : state) {
        const Log::Capture log;
        RandomMatches matches(seed);
        const std::vector<std::string> faults = matches.Play(static_cast<double>(state.range(0)));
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

// How many tiles and cards don't come to rest after the cards that were at work on them. An iteration is a match.
void EverythingComesToRest(benchmark::State& state)
{
    uint32_t seed = Setting("FIRST_MATCH", 1);
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    size_t restless = 0;
    for (auto _ : state) {
        const Log::Capture log;
        for (const std::string& fault : RandomMatches(seed).FindUnrest(static_cast<double>(state.range(0)))) {
            std::cerr << "match " << seed << ": " << fault << "\n";
            ++restless;
        }
        PrintTrace(log);
        ++seed;
    }
    state.counters["restless"] = static_cast<double>(restless);
}
BENCHMARK(EverythingComesToRest)
    ->ArgName("hardship")
    ->Arg(0)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(Setting("MATCHES", 1'000));

// How long the longest frame takes when the opponent or the room says what no match can be. An iteration is a match.
void AbsurdStates(benchmark::State& state)
{
    uint32_t seed = Setting("FIRST_MATCH", 1);
    Debug::SetProduction(Setting("TRACE", 0) == 0);
    int endless = 0;
    double longest = 0;
    for (auto _ : state) {
        const Log::Capture log;
        RandomMatches matches(seed);
        for (const std::string& fault : matches.Play(1, 0.7)) {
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
BENCHMARK(AbsurdStates)->Unit(benchmark::kMillisecond)->Iterations(Setting("MATCHES", 1'000));

BENCHMARK(BothDevicesAgree)
    ->ArgName("hardship") // lines that break and devices that sleep, for each player in a match
    ->Arg(0)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(Setting("MATCHES", 5'000));

} // namespace
