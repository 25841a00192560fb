#include "peers/backend/BackendServer.h"
#include "peers/realtime/RealtimeListener.h"
#include "platform/log/Log.h"
#include "realtime/connection/SocketTcpConnection.h"
#include "services/KestrinHost.h"
#include "services/Methods.h"
#include "services/RtpHost.h"
#include "tests/peers/realtime/Proxy.h"
#include "tests/support/Player.h"

#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <thread>

using namespace OstrelRTP;
using namespace std::chrono_literals;

namespace {

using Lines = std::vector<std::string>;

std::shared_ptr<Backend> MakeBackend()
{
    const World world;
    return std::make_shared<Backend>(Backend::Options{OstrelConnector::ConnectorSettings::Current()});
}

// Calls `step` again and again, with the seconds since the last call, until the condition holds. Returns false after a
// minute.
bool RunInRealTime(const std::function<void(double)>& step, const std::function<bool()>& condition)
{
    const auto start = std::chrono::steady_clock::now();
    for (auto last = start; !condition();) {
        std::this_thread::sleep_for(2ms);
        const auto now = std::chrono::steady_clock::now();
        step(std::chrono::duration<double>(now - last).count());
        last = now;
        if (now - start > 60s) return false;
    }
    return true;
}

} // namespace

TEST(Loopback, BadConnectionsLoseAndRepeatNoMessage)
{
    Log::Capture log;
    const auto backend = MakeBackend();
    const RealtimeListener listener(backend->GetRealtimeServers());
    Proxy proxy(listener.GetPort());
    Player ann(backend, "ann"), bob(backend, "bob");
    {
        const World::Scope scope(ann.world);
        StateContext::ConnectionMaker = [&proxy](ConnectionParameters server) {
            server.port = proxy.GetPort();
            return std::make_shared<SocketTcpConnection>(std::move(server));
        };
    }
    // Ann's connection counts as lost after 3 seconds of silence, Bob's after 30. Normally no silence lasts longer than
    // a second or two, as the server answers keep-alives.
    const RtpConfiguration shortTimeout{{{"SocketTcpConnection", {"3"}}}, /*stateTimeouts=*/{}};
    ann.Start(shortTimeout).StartMatching();
    bob.Start({{{"SocketTcpConnection", {"30"}}}, /*stateTimeouts=*/{}}).StartMatching();

    constexpr size_t LineCount = 2000;
    Lines said;
    int sentStates = 0;
    const auto run = [&](const std::function<bool()>& condition) {
        return RunInRealTime(
            [&](double seconds) {
                ann.Step(seconds);
                bob.Step(seconds);
                if (bob.GetState() != "ConnectedToRoom" || said.size() >= LineCount) return;
                said.push_back(std::to_string(said.size()));
                ann.Say(said.back());
                bob.Do([&](IRoomHandler& room) { room.UpdateState("line", Line(std::to_string(++sentStates))); });
            },
            condition);
    };
    const auto annIs = [&](const char* state) { return [&ann, state] { return ann.GetState() == state; }; };
    ASSERT_TRUE(run(annIs("ConnectedToRoom")));
    ASSERT_TRUE(run([&] { return bob.receivedBroadcasts.size() > 20; }));

    const std::pair<const char*, std::function<void()>> disturbances[] = {
        {"cut", [&] { proxy.Cut(); }},
        {"corrupted", [&] { proxy.Corrupt(); }},
        {"held for too long", [&] { proxy.Hold(true); }},
    };
    for (const auto& [name, disturb] : disturbances) {
        SCOPED_TRACE(name);
        disturb();
        ASSERT_TRUE(run(annIs("ReconnectingToRoom")));
        proxy.Hold(false);
        ASSERT_TRUE(run(annIs("ConnectedToRoom")));
    }
    proxy.Hold(true); // for too short a time to break the connection
    std::this_thread::sleep_for(200ms);
    proxy.Hold(false);
    ASSERT_TRUE(run([&] { return said.size() >= LineCount && bob.receivedBroadcasts.size() >= said.size(); }));
    EXPECT_EQ(bob.receivedBroadcasts, said);
    EXPECT_TRUE(run([&] { return ann.receivedStates.back() == std::to_string(sentStates); }))
        << "the room's last state hasn't arrived";
}

// `listener.reset()` stops the server while no client runs, as if the players' devices were busy at that moment.
TEST(Loopback, PlayersGetTheResultWhenTheServerStops)
{
    const auto backend = MakeBackend();
    auto listener =
        std::make_unique<RealtimeListener>(backend->GetRealtimeServers(), ListenerOptions{.finishesMatches = true});
    Player ann(backend, "ann"), bob(backend, "bob");
    const auto reach = [&](const char* state) {
        return RunInRealTime(
            [&](double seconds) {
                ann.Step(seconds);
                bob.Step(seconds);
            },
            [&] { return ann.GetState() == state && bob.GetState() == state; });
    };
    ann.Start().StartMatching();
    bob.Start().StartMatching();
    ASSERT_TRUE(reach("ConnectedToRoom"));
    listener.reset();
    ASSERT_TRUE(reach("Ended"));
    for (Player* player : {&ann, &bob})
        player->Do([](IRoomHandler& room) {
            EXPECT_TRUE(std::ranges::count(room.StateKeys(), "EndState")) << "a player hasn't got the result";
        });
}

TEST(Loopback, ClientsThatBreakTheProtocolAreDropped)
{
    Log::Capture log;
    std::mutex lock;
    RealtimeServers servers(lock);
    const RealtimeListener listener(servers, {.silenceLimit = 300}); // milliseconds
    const auto send = [&](std::vector<uint8_t> bytes) {
        Socket socket;
        socket.Connect(socket.LookUp("127.0.0.1"), listener.GetPort());
        socket.Send(bytes);
        uint8_t answer;
        EXPECT_EQ(socket.Receive({&answer, 1}), 0u) << "the server has answered instead of closing the connection";
    };
    // A frame begins with its length, in three bytes. The first frame has to show a ticket.
    send({0, 0, 5, 'w', 'r', 'o', 'n', 'g'});
    send({0xFF, 0xFF, 0xFF, 'l', 'o', 'n', 'g'});
    send({0, 0, 0}); // an empty frame
    send({0, 1});    // the rest never comes
}

// Many players connect at once, as after a network failure. The limit for connections without a ticket must not keep
// them out.
TEST(Loopback, ManyPlayersCanConnectAtOnce)
{
    std::mutex lock;
    RealtimeServers servers(lock);
    const RealtimeListener listener(servers);
    std::vector<Socket> players(300); // the limit without tickets is 200
    {
        const std::lock_guard guard(lock); // the server can't read anything yet
        for (size_t i = 0; i < players.size(); ++i) {
            const auto id = static_cast<int64_t>(i + 1); // also used as the language, so that no two players are paired
            const auto ticket =
                servers.matches.FindMatch({id, {{"language", std::to_string(id)}}}, /*gameType=*/"game");
            std::vector<uint8_t> hello = ticket.GetInitPayload();
            // Its length comes first, in three bytes.
            hello.insert(hello.begin(), {0, 0, static_cast<uint8_t>(hello.size())});
            players[i].Connect(players[i].LookUp("127.0.0.1"), listener.GetPort());
            players[i].Send(hello);
        }
    }
    for (Socket& player : players) {
        uint8_t answer;
        ASSERT_EQ(player.Receive({&answer, 1}), 1u) << "a player with a ticket was disconnected";
    }
}

namespace {

// Runs a client with the game's own services: it joins a match against the first opponent, exchanges some lines of
// text, and returns those that it has received. If it fails, returns only the reason.
Lines PlayAndTalk(const std::string& server, const std::string& name)
{
    World world({.inRealTime = true, .serverAddress = server});
    SceneObject::Create("services").AddComponent<KestrinHost>();
    auto& host = SceneObject::Create("realtime").AddComponent<RtpHost>();
    const auto run = [&](const std::function<bool()>& condition) {
        return RunInRealTime([&](double seconds) { world.Step(seconds); }, condition);
    };
    OstrelConnector::QueueExecutor& queue = *Methods::QueueExecutor();
    OstrelConnector::RequestAutoRegister registration;
    registration.user = std::make_shared<OstrelConnector::SessionUser>();
    registration.user->deviceId = name;
    queue.QueueRequest(registration, [&](const auto& user, const auto&) {
        OstrelConnector::RequestLogin login;
        login.user = user;
        queue.QueueRequest(login);
    });
    if (!run([&] { return !queue.IsLoggedOut(); })) return {"not logged in"};

    struct Recorder : Object {
        void OnLine(const Line& line) { heard.push_back(line.text); }
        void OnChange(RtpLifeCycleHandler& match) { states.push_back(match.GetProcessState()); }
        Lines heard;
        std::vector<ProcessState> states;
    } recorder;
    host.OnProcessStateChanged.Add(&recorder, &Recorder::OnChange);
    host.StartNewMatchingLifecycle({{"language", "sv"}});
    const auto room = host.GetActiveLifeCycleHandler()->GetRoomHandler();
    room->AddBroadcastListener("line", &recorder, &Recorder::OnLine);
    room->AddStateListener("line", &recorder, &Recorder::OnLine);
    if (!run([&] { return !recorder.states.empty() && recorder.states.back() == ProcessState::ConnectedToRoom; }))
        return {"not connected"};
    // Each client receives both lines, even if it enters later than the other: the room keeps states.
    room->UpdateState("line", Line(name + " was here"));
    run([&] { return recorder.heard.size() >= 2; });
    // Broadcasts aren't kept, but both clients are in the room by now. Each leaves once it has heard both goodbyes.
    room->Broadcast("line", Line(name + " says goodbye"), /*excludeMyself=*/false);
    run([&] { return recorder.heard.size() >= 4; });
    host.AbortActiveLifeCycleHandler();
    return recorder.heard;
}

constexpr const char* ServerVariable = "TARNWICK_TEST_SERVER"; // tells the second process the backend's address

} // namespace

// Runs in the second process of the test below, which starts it.
TEST(Loopback, DISABLED_Opponent)
{
    const char* server = std::getenv(ServerVariable);
    if (!server) GTEST_SKIP();
    const Lines heard = PlayAndTalk(server, "bob");
    EXPECT_EQ(std::ranges::count(heard, "ann says goodbye"), 1) << heard.front();
}

TEST(Loopback, TwoProcessesPlayAMatch)
{
    const auto backend = MakeBackend();
    const RealtimeListener listener(backend->GetRealtimeServers());
    const BackendServer server(backend, "127.0.0.1", /*port=*/0);
    const std::string address = "http://127.0.0.1:" + std::to_string(server.GetPort());
    setenv(ServerVariable, address.c_str(), 1);
    std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
    std::string filter = "--gtest_filter=Loopback.DISABLED_Opponent", disabled = "--gtest_also_run_disabled_tests";
    std::array<char*, 4> arguments{program.data(), filter.data(), disabled.data(), nullptr};
    pid_t opponent = 0;
    ASSERT_EQ(posix_spawn(&opponent, program.c_str(), nullptr, nullptr, arguments.data(), environ), 0);

    const Lines heard = PlayAndTalk(address, "ann");
    int status = -1;
    waitpid(opponent, &status, 0);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(std::ranges::count(heard, "bob was here"), 1) << heard.front();
    EXPECT_EQ(std::ranges::count(heard, "bob says goodbye"), 1);
}
