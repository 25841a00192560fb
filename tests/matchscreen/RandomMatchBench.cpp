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

// How often two devices show different matches: people who touch at random, on lines that break, at devices that sleep.
// An iteration is a match; MATCHES says how many, and FIRST_MATCH from which one on. With TRACE=1 both devices tell how
// it went.
void BothDevicesAgree(benchmark::State& state)
{
    const bool isTraced = Setting("TRACE", 0) > 0;
    if (isTraced) Debug::SetProduction(false);
    uint32_t seed = Setting("FIRST_MATCH", 1);
    int turns = 0, turnsWithDifferences = 0;
    std::array<int, ShownTurn::KindCount> differing{};
    for (auto _ : state) {
        const Log::Capture log;
        RandomMatches matches(seed);
        const std::vector<std::string> faults = matches.Play(static_cast<double>(state.range(0)));
        for (const std::string& fault : faults)
            std::cerr << "match " << seed << ": " << fault << "\n";
        if (isTraced)
            for (const std::string& line : log.Lines())
                std::cerr << line << "\n";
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
BENCHMARK(BothDevicesAgree)
    ->ArgName("hardship") // lines that break and devices that sleep, for each player in a match
    ->Arg(0)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(Setting("MATCHES", 5'000));

} // namespace
