#include "platform/crypto/Encoding.h"
#include "platform/net/SocketServer.h"
#include "realtime/connection/BitUtil.h"
#include "realtime/connection/ConnectionContext.h"
#include "realtime/connection/SocketTcpConnection.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

using namespace OstrelRTP;
using namespace std::chrono_literals;

namespace {

const std::string Key = "0123456789abcdef";
const std::string Nonce = "basenonce";

std::vector<uint8_t> Bytes(std::string_view text) { return {text.begin(), text.end()}; }

void AddFrame(std::vector<uint8_t>& stream, const std::vector<uint8_t>& body, size_t claimed)
{
    const size_t start = stream.size();
    stream.resize(start + 3);
    BitUtil::Write24Bit(stream, start, static_cast<uint32_t>(claimed));
    stream.insert(stream.end(), body.begin(), body.end());
}

// What a server answers to a client's first bytes. Without a hello of its own it starts with a proper one.
struct Answer {
    std::vector<uint8_t> stream;
    EncryptionHolder cipher{true, Bytes(Key), Bytes(Nonce)};
    operator std::vector<uint8_t>() const { return stream; }

    Answer& Hello(size_t tickSize = 8)
    {
        std::vector<uint8_t> content = Bytes(Nonce.substr(0, 8));
        const std::vector<uint8_t> tick = cipher.Process(std::vector<uint8_t>(tickSize));
        content.insert(content.end(), tick.begin(), tick.end());
        return Clear({MessageType::Type1ConnectionHandshake, content});
    }
    Answer& Clear(const Message& message)
    {
        const std::vector<uint8_t> raw = message.GetRawMessage();
        AddFrame(stream, raw, raw.size());
        return *this;
    }
    Answer& Encrypted(const std::vector<uint8_t>& raw)
    {
        const std::vector<uint8_t> body = cipher.Process(raw);
        AddFrame(stream, body, body.size());
        return *this;
    }
    Answer& Body(std::string_view body, size_t claimed)
    {
        AddFrame(stream, Bytes(body), claimed);
        return *this;
    }
};

// Answers each client's first bytes with the same stream, and is silent afterwards.
class ScriptedServer : private SocketServer::Handler {
public:
    ScriptedServer(std::vector<uint8_t> answer, bool closes)
        : m_answer(std::move(answer)), m_closes(closes), m_thread([this] {
              while (!m_stopped)
                  m_server.Serve(*this, 1000ms);
          })
    {
    }
    ~ScriptedServer() override
    {
        m_stopped = true;
        m_server.Wake();
        m_thread.join();
    }
    int GetPort() const { return m_server.Port(); }

private:
    void OnOpened(SocketServer::Id) override {}
    void OnClosed(SocketServer::Id) override {}
    void OnReceived(SocketServer::Id connection, std::span<const uint8_t>) override
    {
        m_server.Send(connection, std::exchange(m_answer, {}));
        if (m_closes) m_server.Close(connection);
    }

    std::vector<uint8_t> m_answer;
    const bool m_closes;
    std::atomic<bool> m_stopped = false;
    SocketServer m_server{"127.0.0.1", 0};
    std::thread m_thread;
};

struct Witness : MessageHandler {
    void ReceivedMessage(Message message) override
    {
        std::lock_guard lock(mutex);
        messages.push_back(std::move(message));
    }
    void OnStateChange(ConnectionState state) override
    {
        std::lock_guard lock(mutex);
        states.push_back(state);
    }
    std::vector<ConnectionState> GetStates()
    {
        std::lock_guard lock(mutex);
        return states;
    }
    std::mutex mutex;
    std::vector<Message> messages;
    std::vector<ConnectionState> states;
};

struct Client {
    Client(const std::string& host, int port, const std::string& timeout = "1")
        : context(
              std::make_shared<ConnectionContext>([] { return 0; }, std::nullopt, ConnectionConfiguration{timeout})),
          connection(ConnectionParameters{host, port, ToBase64("who I am"), ToBase64(Key)})
    {
        connection.SetConnectionContext(context);
        connection.SetMessageHandler(witness);
        connection.Connect();
    }
    bool WaitFor(const std::function<bool()>& condition)
    {
        const auto limit = std::chrono::steady_clock::now() + 20s;
        while (!condition())
            if (std::chrono::steady_clock::now() > limit)
                return false;
            else
                std::this_thread::sleep_for(1ms);
        return true;
    }

    std::shared_ptr<ConnectionContext> context;
    std::shared_ptr<Witness> witness = std::make_shared<Witness>();
    SocketTcpConnection connection;
};

} // namespace

TEST(SocketTcpConnection, FaultyServersEndInFailure)
{
    struct Case {
        std::string name;
        std::vector<uint8_t> answer;
        std::string reason;
        bool closes = false;
        bool connects = false;
        std::unique_ptr<ScriptedServer> server = nullptr;
        std::unique_ptr<Client> client = nullptr;
    };
    std::vector<Case> cases;
    const auto add = [&](Case added) { cases.push_back(std::move(added)); };
    const std::string shaking = "catched exception when connecting and handshaking:";
    const std::string reading = "could not read from socket, exception thrown:";
    const std::string silent = "readThreadMonitor, exception thrown:read thread timed out at 1000sec";
    add({"closes", {}, shaking + "the server has closed the connection", true});
    add({"speaks of something else", Answer().Clear({MessageType::StateData, {}}),
         shaking + "invalid packet type, expected Type1ConnectionHandshake, got StateData"});
    add({"has a short nonce", Answer().Clear({MessageType::Type1ConnectionHandshake, {1, 2}}), shaking});
    add({"has a short tick", Answer().Hello(4), shaking + "invalid time data length, expected 8, got 4"});
    add({"sends no type", Answer().Body("x", 1), shaking});
    add({"never answers", {}, silent});
    add({"claims a huge frame", Answer().Body("xyz", 0xFFFFFF), silent});
    add({"falls silent", Answer().Hello(), silent, false, true});
    add({"sends garbage", Answer().Hello().Body("no cipher made this text", 24), reading, false, true});
    add({"sends less than a tag", Answer().Hello().Body("short", 5), reading, false, true});
    add({"sends an empty frame", Answer().Hello().Body("", 0), reading, false, true});
    add({"sends an encrypted nothing", Answer().Hello().Encrypted({}), reading, false, true});
    add({"has short time data", Answer().Hello().Encrypted({0, 0, 1}),
         reading + "invalid time data length, expected 16, got 1", false, true});
    add({"closes later", Answer().Hello(), reading + "the server has closed the connection", true, true});

    for (Case& c : cases) { // all at once: some take a second to notice
        c.server = std::make_unique<ScriptedServer>(c.answer, c.closes);
        c.client = std::make_unique<Client>("127.0.0.1", c.server->GetPort(), c.reason == silent ? "1" : "30");
    }
    for (Case& c : cases) {
        SCOPED_TRACE("a server that " + c.name);
        ASSERT_TRUE(c.client->WaitFor([&] { return c.client->connection.HasEnded(); }));
        std::vector expected{ConnectionState::Failed};
        if (c.connects) expected.insert(expected.begin(), ConnectionState::Connected);
        EXPECT_EQ(c.client->witness->GetStates(), expected);
        EXPECT_EQ(c.client->connection.GetFailMessage().substr(0, c.reason.size()), c.reason);
        EXPECT_EQ(c.client->context->GetReceiveTimeouts(), c.reason == silent ? 1 : 0);
    }
}

TEST(SocketTcpConnection, UnreachableServersEndInFailure)
{
    int freePort = 0;
    {
        freePort = SocketServer("127.0.0.1", 0).Port();
    }
    Client refused("127.0.0.1", freePort);
    Client unknown("no such host", 1);
    for (Client* client : {&refused, &unknown}) {
        ASSERT_TRUE(client->WaitFor([&] { return client->connection.HasEnded(); }));
        EXPECT_EQ(client->connection.GetState(), ConnectionState::Failed);
    }
}

TEST(SocketTcpConnection, ClosingEndsWhateverItDoes)
{
    ScriptedServer silent({}, false);
    ScriptedServer greeting(Answer().Hello().stream, false);
    Client shaking("127.0.0.1", silent.GetPort(), "1000");
    Client reading("127.0.0.1", greeting.GetPort(), "1000");
    Client lookingUp("a-name-that-takes-a-lookup.invalid", 1, "1000");
    ASSERT_TRUE(reading.WaitFor([&] { return reading.connection.GetState() == ConnectionState::Connected; }));
    for (Client* client : {&shaking, &reading, &lookingUp}) {
        client->connection.CloseAsync();
        ASSERT_TRUE(client->WaitFor([&] { return client->connection.HasEnded(); }));
    }
    EXPECT_EQ(reading.witness->GetStates(), (std::vector{ConnectionState::Connected, ConnectionState::Closed}));
    EXPECT_EQ(shaking.witness->GetStates(), std::vector{ConnectionState::Closed});
}
