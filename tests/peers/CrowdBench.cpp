#include "connector/EngineRequestHttpExecutor.h"
#include "peers/backend/BackendServer.h"
#include "peers/realtime/RealtimeListener.h"
#include "platform/log/Debug.h"
#include "platform/net/Socket.h"
#include "tests/support/Player.h"

#include <benchmark/benchmark.h>

#include <array>
#include <thread>

using namespace std::chrono_literals;

namespace {

std::shared_ptr<Backend> MakeBackend()
{
    const World world;
    return std::make_shared<Backend>(Backend::Options{OstrelConnector::ConnectorSettings::Current()});
}

// Connections that keep the backend busy: half of them never send anything, the others one byte every two seconds.
class SlowClients {
public:
    SlowClients(int port, size_t count) : m_sockets(count)
    {
        for (Socket& socket : m_sockets)
            socket.Connect(socket.LookUp("127.0.0.1"), port);
        m_thread = std::jthread([this](const std::stop_token& end) {
            constexpr std::array<uint8_t, 1> Byte{'P'};
            constexpr int TicksBetweenBytes = 200; // short ticks, so that the thread ends soon when it has to
            for (int tick = 0; !end.stop_requested(); ++tick, std::this_thread::sleep_for(10ms))
                for (size_t i = 0; tick % TicksBetweenBytes == 0 && i < m_sockets.size(); i += 2)
                    m_sockets[i].Send(Byte);
        });
    }

private:
    std::vector<Socket> m_sockets;
    std::jthread m_thread;
};

// Measures how long it takes until all players, who connect at the same moment, are in the room of a match. The
// argument is their number.
void CrowdIntoRooms(benchmark::State& state)
{
    Debug::SetProduction(true); // writes no log
    for (auto _ : state) {
        state.PauseTiming();
        const auto backend = MakeBackend();
        const RealtimeListener listener(backend->GetRealtimeServers());
        const BackendServer server(backend, "127.0.0.1", /*port=*/0);
        const SlowClients slowClients(server.GetPort(), /*count=*/200);
        std::vector<std::unique_ptr<Player>> players;
        for (int64_t i = 0; i < state.range(0); ++i) {
            Player& player = *players.emplace_back(std::make_unique<Player>(backend, "phone" + std::to_string(i)));
            player.queue->ApiUrl = "http://127.0.0.1:" + std::to_string(server.GetPort()) + "/api/";
            player.queue->Executor = OstrelConnector::HttpExecutorFactory::Create();
        }
        state.ResumeTiming();

        for (const auto& player : players)
            player->Start().StartMatching();
        for (auto last = std::chrono::steady_clock::now();;) {
            const auto now = std::chrono::steady_clock::now();
            const double seconds = std::chrono::duration<double>(now - std::exchange(last, now)).count();
            for (const auto& player : players)
                player->Step(seconds);
            if (std::ranges::all_of(players, [](const auto& one) { return one->GetState() == "ConnectedToRoom"; }))
                break;
            std::this_thread::sleep_for(1ms);
        }
        state.PauseTiming(); // while the players are disconnected
        players.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(CrowdIntoRooms)->Arg(200)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
