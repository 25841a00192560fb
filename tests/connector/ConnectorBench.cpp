#include "tests/connector/ConnectorClient.h"

#include <benchmark/benchmark.h>

namespace {

// Queues and stores one more request that must not get lost, while `state.range(0)` others wait for the network.
void StoreOneMoreRequest(benchmark::State& state)
{
    Debug::SetProduction(true); // without a log, whose time would count
    ConnectorClient client;
    client.LogIn();
    client.queue->IsNetworkReachable = [] { return false; };
    for (int64_t number = 0; number < state.range(0); ++number)
        client.queue->QueueRequest(RequestPurchase("event " + std::to_string(number)));
    client.Pump();
    for (auto _ : state) {
        client.queue->QueueRequest(RequestPurchase("one more"));
        client.queue->Pump();
    }
}
BENCHMARK(StoreOneMoreRequest)->Arg(0)->Arg(1000)->Unit(benchmark::kMillisecond)->Iterations(100);

// Stores the player's record, as the game does after every purchase.
void SaveAnObject(benchmark::State& state)
{
    ConnectorClient client;
    const auto user = std::make_shared<SessionUser>();
    constexpr size_t Items = 100;
    user->inventory.emplace(Items, Item{.name = "a booster of the game", .count = 3});
    for (auto _ : state)
        client.persistence->Put("player", user);
}
BENCHMARK(SaveAnObject)->Unit(benchmark::kMillisecond);

// Measures the time from queueing a request until its receiver is called, which takes two frames.
void AnswerARequest(benchmark::State& state)
{
    Debug::SetProduction(true);
    ConnectorClient client;
    for (auto _ : state) {
        bool answered = false;
        client.queue->QueueRequest(RequestPing(), [&](const auto&, const auto&) { answered = true; });
        while (!answered)
            client.queue->Pump();
    }
}
BENCHMARK(AnswerARequest)->Unit(benchmark::kMicrosecond);

} // namespace
