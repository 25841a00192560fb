/*
 * Tests the TCP connection against a real server on the local machine that sends a prepared
 * answer. Answer builds the bytes frame by frame, ScriptedServer sends them on its own thread once
 * the client has spoken, and Client connects and records states and messages. As the callbacks
 * come from other threads, the recording is locked and the tests poll for the end of a connection.
 * The cases cover faults during and after the handshake, servers that can't be reached, and
 * closing at different stages.
 */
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

// Both ends work with this key: the server's cipher takes it as bytes, the client gets it in
// Base64.
const std::string Key = "0123456789abcdef";
const std::string Nonce = "basenonce"; // of which the first 8 bytes count

std::vector<uint8_t> Bytes(std::string_view text) { return {text.begin(), text.end()}; }

// `claimedLength` stands before the body, and may be wrong.
void AddFrame(std::vector<uint8_t>& stream, const std::vector<uint8_t>& body, size_t claimedLength)
{
    const size_t start = stream.size();
    // Makes room for the three-byte length, which doesn't count itself: a body of 5 bytes takes 8
    // in the stream. Three bytes can claim up to 0xFFFFFF, or 16,777,215.
    stream.resize(start + 3);
    BitUtil::Write24Bit(stream, start, static_cast<uint32_t>(claimedLength));
    stream.insert(stream.end(), body.begin(), body.end());
}

// Builds the bytes that a server answers to a client's first message.
struct Answer {
    std::vector<uint8_t> stream;
    // One cipher encrypts the tick and the later frames, so the calls on an Answer follow the
    // order in which the client reads.
    EncryptionHolder cipher{/*encrypt=*/true, Bytes(Key), Bytes(Nonce)};
    // Lets a chain of calls stand directly where a test case expects bytes. The stream is copied,
    // so the temporary Answer may end with the statement.
    operator std::vector<uint8_t>() const { return stream; }

    // The tick is the server's time, here 0.
    Answer& Handshake(size_t tickSize = 8)
    {
        // The nonce goes out in the clear, since the client needs it before it can decipher
        // anything; only the tick behind it is encrypted. A tick size other than 8 gives a faulty
        // handshake.
        std::vector<uint8_t> content = Bytes(Nonce.substr(0, 8));
        const std::vector<uint8_t> tick = cipher.Process(std::vector<uint8_t>(tickSize));
        content.insert(content.end(), tick.begin(), tick.end());
        return Unencrypted({MessageType::Type1ConnectionHandshake, content});
    }
    Answer& Unencrypted(const Message& message)
    {
        const std::vector<uint8_t> raw = message.GetRawMessage();
        AddFrame(stream, raw, raw.size());
        return *this;
    }
    // Takes raw bytes rather than a Message, so that a test can also encrypt content that is no
    // valid message, even an empty one.
    Answer& Encrypted(const std::vector<uint8_t>& raw)
    {
        const std::vector<uint8_t> body = cipher.Process(raw);
        AddFrame(stream, body, body.size());
        return *this;
    }
    Answer& Body(std::string_view body, size_t claimedLength)
    {
        // Neither encrypts nor checks anything: body and length go out as given, even if they
        // contradict each other.
        AddFrame(stream, Bytes(body), claimedLength);
        return *this;
    }
};

// Sends the given bytes when it first receives something, and nothing afterwards.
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
        // The flag is set before the wake-up call. The other way round, the thread could wake,
        // find the flag still false and wait for up to another second.
        m_stopped = true;
        m_server.Wake();
        // The thread uses the members of this object, so it must have ended before they are
        // destroyed.
        m_thread.join();
    }
    int GetPort() const { return m_server.Port(); }

private:
    void OnOpened(SocketServer::Id) override {}
    void OnClosed(SocketServer::Id) override {}
    void OnReceived(SocketServer::Id connection, std::span<const uint8_t>) override
    {
        // The exchange leaves an empty vector behind, so whatever the client sends later gets no
        // bytes in return.
        m_server.Send(connection, std::exchange(m_answer, {}));
        if (m_closes) m_server.Close(connection);
    }

    std::vector<uint8_t> m_answer;
    const bool m_closes;
    std::atomic<bool> m_stopped = false;
    SocketServer m_server{"127.0.0.1", /*port=*/0};
    // Declared last, because the thread starts at once in the constructor and needs the flag and
    // the server to be ready.
    std::thread m_thread;
};

struct RecordingHandler : MessageHandler {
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
        // Returns a copy made under the lock, so the caller can compare it while the connection
        // may still report states.
        return states;
    }
    std::mutex mutex;
    std::vector<Message> messages;
    std::vector<ConnectionState> states;
};

struct Client {
    // `timeout` is in seconds.
    Client(const std::string& host, int port, const std::string& timeout = "1")
        : context(
              std::make_shared<ConnectionContext>([] { return 0; }, std::nullopt, ConnectionConfiguration{timeout})),
          connection(ConnectionParameters{host, port, ToBase64("who I am"), ToBase64(Key)})
    {
        // Context and handler are set before Connect, so that no state or message can come before
        // there is someone to take it.
        connection.SetConnectionContext(context);
        connection.SetMessageHandler(handler);
        connection.Connect();
    }
    bool WaitFor(const std::function<bool()>& condition)
    {
        // The limit lies well above the time-out of 1 second for silent servers but below the 30
        // seconds of the other cases. A fault that only ended by a time-out of 30 seconds would
        // therefore fail the test.
        const auto limit = std::chrono::steady_clock::now() + 20s;
        while (!condition())
            if (std::chrono::steady_clock::now() > limit)
                return false;
            else
                std::this_thread::sleep_for(1ms);
        return true;
    }

    // Kept here as well as in the connection, so that a test can read the number of time-outs
    // afterwards.
    std::shared_ptr<ConnectionContext> context;
    std::shared_ptr<RecordingHandler> handler = std::make_shared<RecordingHandler>();
    SocketTcpConnection connection;
};

} // namespace

TEST(SocketTcpConnection, FaultyServersEndInFailure)
{
    struct Case {
        std::string name;
        std::vector<uint8_t> answer = {};
        std::string reason;    // how the error begins
        bool closes = false;   // the server closes the connection after its answer
        bool connects = false; // the handshake succeeds
        // Stands before the client, so that the client is destroyed first, while its server still
        // runs.
        std::unique_ptr<ScriptedServer> server = nullptr;
        std::unique_ptr<Client> client = nullptr;
    };
    std::vector<Case> cases;
    const auto add = [&](Case added) { cases.push_back(std::move(added)); };
    const std::string handshaking = "catched exception when connecting and handshaking:";
    const std::string reading = "could not read from socket, exception thrown:";
    // The text says "sec", though these are milliseconds.
    const std::string silent = "readThreadMonitor, exception thrown:read thread timed out at 1000sec";
    add({.name = "closes", .reason = handshaking + "the server has closed the connection", .closes = true});
    add({.name = "sends something else than a handshake",
         .answer = Answer().Unencrypted({MessageType::StateData, {}}),
         .reason = handshaking + "invalid packet type, expected Type1ConnectionHandshake, got StateData"});
    add({.name = "has a short nonce",
         .answer = Answer().Unencrypted({MessageType::Type1ConnectionHandshake, {1, 2}}),
         .reason = handshaking});
    add({.name = "has a short tick",
         .answer = Answer().Handshake(4),
         .reason = handshaking + "invalid time data length, expected 8, got 4"});
    // The type of a message takes two bytes, so a frame with one can't hold it, though its length
    // is right.
    add({.name = "sends no type", .answer = Answer().Body("x", /*claimedLength=*/1), .reason = handshaking});
    add({.name = "never answers", .reason = silent});
    // The length promises 16,777,215 bytes and three arrive. The client waits for the rest, so
    // this ends like a silent server and not with an error of its own.
    add({.name = "claims a huge frame", .answer = Answer().Body("xyz", /*claimedLength=*/0xFFFFFF), .reason = silent});
    add({.name = "stops sending", .answer = Answer().Handshake(), .reason = silent, .connects = true});
    // The text does have 24 bytes, so the frame is read completely and fails only when it is
    // deciphered.
    add({.name = "sends a frame that isn't encrypted",
         .answer = Answer().Handshake().Body("no cipher made this text", 24),
         .reason = reading,
         .connects = true});
    add({.name = "sends a frame shorter than a tag",
         .answer = Answer().Handshake().Body("short", 5),
         .reason = reading,
         .connects = true});
    add({.name = "sends an empty frame",
         .answer = Answer().Handshake().Body("", 0),
         .reason = reading,
         .connects = true});
    // This frame is enciphered correctly and fails one step later, as nothing is left from which
    // to read a type.
    add({.name = "encrypts an empty message",
         .answer = Answer().Handshake().Encrypted({}),
         .reason = reading,
         .connects = true});
    add({.name = "has short time data",
         .answer = Answer().Handshake().Encrypted({0, 0, 1}), // the type `KeepAlive`, and one byte
         .reason = reading + "invalid time data length, expected 16, got 1",
         .connects = true});
    add({.name = "closes after the handshake",
         .answer = Answer().Handshake(),
         .reason = reading + "the server has closed the connection",
         .closes = true,
         .connects = true});

    for (Case& c : cases) { // all at the same time, since some fail only after a second
        // The server comes first, since the client needs the port that the system chose for it.
        c.server = std::make_unique<ScriptedServer>(c.answer, c.closes);
        const std::string timeout = c.reason == silent ? "1" : "30"; // seconds; reached only if the server is silent
        c.client = std::make_unique<Client>("127.0.0.1", c.server->GetPort(), timeout);
    }
    for (Case& c : cases) {
        SCOPED_TRACE("a server that " + c.name);
        ASSERT_TRUE(c.client->WaitFor([&] { return c.client->connection.HasEnded(); }));
        std::vector expected{ConnectionState::Failed};
        // A successful handshake reports Connected before the failure; without it, Failed must be
        // the sole state.
        if (c.connects) expected.insert(expected.begin(), ConnectionState::Connected);
        EXPECT_EQ(c.client->handler->GetStates(), expected);
        // Compares just the beginning, because some reasons leave the rest of the error open. A
        // message that is too short simply doesn't match.
        EXPECT_EQ(c.client->connection.GetFailMessage().substr(0, c.reason.size()), c.reason);
        EXPECT_EQ(c.client->context->GetReceiveTimeouts(), c.reason == silent ? 1 : 0);
    }
}

TEST(SocketTcpConnection, UnreachableServersEndInFailure)
{
    int freePort = 0;
    {
        // With 0 the system chooses a port. It is free again when the server is destroyed, at the end of the line.
        freePort = SocketServer("127.0.0.1", /*port=*/0).Port();
    }
    Client refused("127.0.0.1", freePort);
    // A host name can't contain spaces, so this attempt fails at the lookup and the other at
    // connecting.
    Client unknown("no such host", /*port=*/1);
    for (Client* client : {&refused, &unknown}) {
        ASSERT_TRUE(client->WaitFor([&] { return client->connection.HasEnded(); }));
        EXPECT_EQ(client->connection.GetState(), ConnectionState::Failed);
    }
}

TEST(SocketTcpConnection, CanBeClosedAtAnyTime)
{
    ScriptedServer silent({}, /*closes=*/false);
    ScriptedServer greeting(Answer().Handshake().stream, /*closes=*/false);
    // Far longer than the 20 seconds that WaitFor allows, so a time-out can't be what ends these
    // connections.
    const std::string neverReached = "1000"; // a time-out in seconds
    // Its server accepts the connection but has nothing to send, which leaves the client in the
    // handshake.
    Client handshaking("127.0.0.1", silent.GetPort(), neverReached);
    Client reading("127.0.0.1", greeting.GetPort(), neverReached);
    // Names under "invalid" are reserved and never lead to a host.
    Client lookingUp("a-name-that-takes-a-lookup.invalid", /*port=*/1, neverReached);
    // Without this wait, the close could come during the handshake, and Connected would be missing
    // from the states below.
    ASSERT_TRUE(reading.WaitFor([&] { return reading.connection.GetState() == ConnectionState::Connected; }));
    for (Client* client : {&handshaking, &reading, &lookingUp}) {
        client->connection.CloseAsync();
        ASSERT_TRUE(client->WaitFor([&] { return client->connection.HasEnded(); }));
    }
    // A requested close is reported as Closed and not as Failed. The third client isn't checked
    // for this, as its lookup may fail by itself before the close.
    EXPECT_EQ(reading.handler->GetStates(), (std::vector{ConnectionState::Connected, ConnectionState::Closed}));
    EXPECT_EQ(handshaking.handler->GetStates(), std::vector{ConnectionState::Closed});
}
