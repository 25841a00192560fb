#include "tests/connector/ConnectorFixture.h"

#include <benchmark/benchmark.h>

namespace {

class Bench : public ConnectorTest {
public:
    using ConnectorTest::LogIn;
    using ConnectorTest::persistence;
    using ConnectorTest::Pump;
    using ConnectorTest::queue;
    using ConnectorTest::wire;
    using ConnectorTest::world;

private:
    void TestBody() override {}
};

// One more request that must not get lost, while so many wait for the network.
void StoreOneMoreRequest(benchmark::State& state)
{
    Debug::SetProduction(true);
    Bench bench;
    bench.LogIn();
    bench.queue->IsNetworkReachable = [] { return false; };
    for (int64_t number = 0; number < state.range(0); ++number)
        bench.queue->QueueRequest(RequestPurchase("event " + std::to_string(number)));
    bench.Pump();
    for (auto _ : state) {
        bench.queue->QueueRequest(RequestPurchase("one more"));
        bench.queue->Pump();
    }
}
BENCHMARK(StoreOneMoreRequest)->Arg(0)->Arg(1000)->Unit(benchmark::kMillisecond)->Iterations(100);

// From queueing to the receiver, with two frames between them.
void AnswerARequest(benchmark::State& state)
{
    Debug::SetProduction(true);
    Bench bench;
    for (auto _ : state) {
        bool answered = false;
        bench.queue->QueueRequest(RequestPing(), [&](const auto&, const auto&) { answered = true; });
        while (!answered)
            bench.queue->Pump();
    }
}
BENCHMARK(AnswerARequest)->Unit(benchmark::kMicrosecond);

} // namespace
