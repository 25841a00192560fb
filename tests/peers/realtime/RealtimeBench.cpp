#include "peers/realtime/RealtimeListener.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/log/Debug.h"
#include "platform/net/Socket.h"
#include "platform/objects/World.h"
#include "realtime/connection/BitUtil.h"
#include "realtime/connection/ConnectionContext.h"
#include "realtime/connection/EncryptionHolder.h"
#include "realtime/connection/SocketTcpConnection.h"
#include "realtime/connection/TickUtil.h"

#include <benchmark/benchmark.h>

#include <semaphore>
#include <thread>

using namespace OstrelRTP;

namespace {

struct Servers {
    Servers() { Debug::SetProduction(true); } // writes no log

    std::shared_ptr<Room> OpenRoom()
    {
        const std::lock_guard guard(lock);
        return servers.rooms.Open({MatchPlayer{1, {}}, MatchPlayer{2, {}}}, TickUtil::GetStopwatchTick());
    }
    ConnectionParameters Join(const Room& room, int player)
    {
        const std::lock_guard guard(lock);
        return room.IssueTicket(player, servers.tickets);
    }

    std::mutex lock;
    RealtimeServers servers{lock};
    RealtimeListener listener{servers};
};

// Measures how long a client's broadcast to the room takes until the same client receives it.
void BroadcastRoundTrip(benchmark::State& state)
{
    struct Echo : MessageHandler {
        void ReceivedMessage(Message message) override
        {
            if (message.type == MessageType::RoomInitialize || message.type == MessageType::Broadcast) heard.release();
        }
        void OnStateChange(ConnectionState) override {}
        std::counting_semaphore<> heard{0};
    };
    Servers servers;
    const auto room = servers.OpenRoom();
    const auto echo = std::make_shared<Echo>();
    SocketTcpConnection connection(servers.Join(*room, /*player=*/0));
    connection.SetMessageHandler(echo);
    const auto latency = [] { return 0; };
    connection.SetConnectionContext(std::make_shared<ConnectionContext>(
        latency, /*configured=*/std::nullopt, connection.GetDefaultConnectionConfiguration()));
    connection.Connect();
    echo->heard.acquire(); // now the client is in the room
    for (auto _ : state) {
        connection.SendMessage({MessageType::Broadcast, std::vector<uint8_t>(100)});
        echo->heard.acquire();
    }
}
BENCHMARK(BroadcastRoundTrip)->UseRealTime()->Unit(benchmark::kMicrosecond);

// A client that does only what is needed to play in a room, so that the measured time is the server's.
class Member {
public:
    explicit Member(const ConnectionParameters& server)
    {
        m_socket.Connect(m_socket.LookUp(server.ip), server.port);
        Send(server.GetInitPayload());
        const Message hello = Message::FromRaw(Read());
        constexpr bool Encrypts = true, Decrypts = false;
        m_encrypt.emplace(Encrypts, server.GetEncryptionKey(), hello.content);
        m_decrypt.emplace(Decrypts, server.GetEncryptionKey(), hello.content);
        // After the nonce comes the server's time, encrypted. It isn't needed here, but the cipher counts all encrypted
        // texts, so it has to see this one.
        m_decrypt->Process(std::span(hello.content).subspan(EncryptionHolder::BaseNonceSize));
    }
    void Send(const Message& message) { Send(m_encrypt->Process(message.GetRawMessage())); }
    void ReadUntil(MessageType type)
    {
        while (Message::FromRaw(m_decrypt->Process(Read())).type != type) {
        }
    }

private:
    void Send(const std::vector<uint8_t>& body)
    {
        std::vector<uint8_t> frame(3); // the length, before the body
        BitUtil::Write24Bit(frame, 0, static_cast<uint32_t>(body.size()));
        frame.insert(frame.end(), body.begin(), body.end());
        m_socket.Send(frame);
    }
    std::vector<uint8_t> Read()
    {
        const auto fill = [this](std::vector<uint8_t> buffer) {
            for (size_t read = 0; read < buffer.size();)
                read += m_socket.Receive(std::span(buffer).subspan(read));
            return buffer;
        };
        return fill(std::vector<uint8_t>(BitUtil::Read24Bit(fill(std::vector<uint8_t>(3)), 0)));
    }

    Socket m_socket;
    std::optional<EncryptionHolder> m_encrypt;
    std::optional<EncryptionHolder> m_decrypt;
};

// In one second, each member of a room sends about one message and one keep-alive. Sends these for many rooms as fast
// as the server can answer: the result is the number of rooms that one server can serve.
void RoomsAtOneMessageASecond(benchmark::State& state)
{
    constexpr int Threads = 4, RoomsOfThread = 40;
    Servers servers;
    std::vector<std::vector<std::unique_ptr<Member>>> members(Threads);
    for (auto& membersOfThread : members)
        for (int i = 0; i < RoomsOfThread; ++i) {
            const auto room = servers.OpenRoom();
            for (int player = 0; player < 2; ++player)
                membersOfThread.push_back(std::make_unique<Member>(servers.Join(*room, player)));
        }
    for (auto _ : state) {
        std::vector<std::jthread> threads;
        for (auto& membersOfThread : members)
            threads.emplace_back([&membersOfThread] {
                for (const auto& member : membersOfThread) {
                    member->Send({MessageType::BroadcastOthers, std::vector<uint8_t>(100)});
                    member->Send({MessageType::KeepAlive, std::vector<uint8_t>(10)});
                }
                for (const auto& member : membersOfThread)
                    member->ReadUntil(MessageType::KeepAlive);
            });
    }
    state.counters["rooms"] = benchmark::Counter(static_cast<double>(state.iterations()) * Threads * RoomsOfThread,
                                                 benchmark::Counter::kIsRate);
}
BENCHMARK(RoomsAtOneMessageASecond)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
