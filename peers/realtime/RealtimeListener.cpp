#include "peers/realtime/RealtimeListener.h"

#include "peers/realtime/RealtimeServers.h"
#include "platform/crypto/Crypto.h"
#include "platform/log/Debug.h"
#include "platform/tasks/NamedThread.h"
#include "realtime/connection/BitUtil.h"
#include "realtime/connection/EncryptionHolder.h"
#include "realtime/connection/TickUtil.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

using namespace OstrelRTP;

namespace {

// A frame is the length of its body, in three bytes, and the body.
constexpr size_t LengthSize = 3;
constexpr size_t MaxBodySize = 1 << 20; // the state of a match takes some ten kilobytes

constexpr std::chrono::milliseconds UpdateInterval{50};
constexpr size_t MaxClientsWithoutTicket = 200;
constexpr int64_t ClosingTimeout = 1000; // milliseconds that clients get to receive their match's result

} // namespace

// One connection. The client itself is a `ServedClient`, which can outlive it.
class RealtimeListener::Client : public ClientLink {
public:
    Client(RealtimeListener& listener, SocketServer::Id id) : m_listener(listener), m_id(id) {}

    void Send(const Message& message) override
    {
        if (!m_isClosed) SendFrame(m_encryptCipher->Process(message.GetRawMessage()));
    }
    // Only marks the client, since its `Receive` may be running. `DropClosedAndSilent` then closes the socket.
    void Close() override { m_isClosed = true; }
    int GetLatency() const override { return m_latency; }

    bool IsClosed() const { return m_isClosed; }
    bool HasTicket() const { return m_decryptCipher.has_value(); }
    int64_t GetLastReceived() const { return m_lastReceived; }

    // Reads the frames that are complete, and keeps the rest. Throws if the client breaks the protocol.
    void Receive(std::span<const uint8_t> bytes)
    {
        m_received.insert(m_received.end(), bytes.begin(), bytes.end());
        size_t read = 0;
        while (!m_isClosed && m_received.size() - read >= LengthSize) {
            const size_t length = BitUtil::Read24Bit(m_received, read);
            if (length > MaxBodySize) throw std::runtime_error("a frame is too long");
            if (m_received.size() - read - LengthSize < length) break;
            ReadBody(std::span(m_received).subspan(read + LengthSize, length));
            read += LengthSize + length;
        }
        m_received.erase(m_received.begin(), m_received.begin() + static_cast<std::ptrdiff_t>(read));
    }

    // Tells the `ServedClient` that this connection has ended.
    void Disconnect()
    {
        m_isClosed = true;
        if (const auto servedClient = m_servedClient.lock()) servedClient->Disconnect(*this);
    }

    std::weak_ptr<Client> self; // for the `ServedClient`, which shares this object

private:
    void ReadBody(std::span<const uint8_t> body)
    {
        m_lastReceived = TickUtil::GetStopwatchTick();
        if (!m_decryptCipher) return Handshake(body);
        const Message message = Message::FromRaw(m_decryptCipher->Process(body));
        if (message.type == MessageType::KeepAlive)
            AnswerKeepAlive(message);
        else if (const auto servedClient = m_servedClient.lock())
            servedClient->OnMessage(message);
    }

    // The first frame holds the payload of the client's ticket. The answer starts the encryption, and tells the
    // server's time.
    void Handshake(std::span<const uint8_t> initPayload)
    {
        const Tickets::Ticket* ticket = m_listener.m_servers.tickets.Find(initPayload);
        if (!ticket) throw std::runtime_error("an unknown ticket");
        const std::string nonce = Crypto::RandomBytes(EncryptionHolder::BaseNonceSize);
        Message hello{MessageType::Type1ConnectionHandshake, {nonce.begin(), nonce.end()}};
        // So far, the content is only the nonce.
        m_encryptCipher.emplace(/*encrypt=*/true, ticket->encryptionKey, hello.content);
        m_decryptCipher.emplace(/*encrypt=*/false, ticket->encryptionKey, hello.content);

        std::vector<uint8_t> tick(8);
        BitUtil::WriteLong(tick, 0, TickUtil::GetStopwatchTick());
        std::ranges::copy(m_encryptCipher->Process(tick), std::back_inserter(hello.content));
        SendFrame(hello.GetRawMessage());
        m_servedClient = ticket->client;
        m_servedClient.lock()->Connect(self.lock());
    }

    // A keep-alive has the client's time, in 8 bytes, and the latency that the client has measured, in 2. The answer
    // returns the client's time, and adds the server's.
    void AnswerKeepAlive(const Message& keepAlive)
    {
        if (keepAlive.content.size() != 10) throw std::runtime_error("an invalid keep-alive");
        m_latency = static_cast<uint16_t>(BitUtil::ReadShort(keepAlive.content, 8));
        Message timeData{MessageType::KeepAlive, std::vector<uint8_t>(16)};
        std::copy_n(keepAlive.content.begin(), 8, timeData.content.begin());
        BitUtil::WriteLong(timeData.content, 8, TickUtil::GetStopwatchTick());
        Send(timeData);
    }

    void SendFrame(const std::vector<uint8_t>& body)
    {
        std::vector<uint8_t> frame(LengthSize);
        BitUtil::Write24Bit(frame, 0, static_cast<uint32_t>(body.size()));
        frame.insert(frame.end(), body.begin(), body.end());
        m_listener.m_server.Send(m_id, frame);
    }

    RealtimeListener& m_listener;
    const SocketServer::Id m_id;
    std::vector<uint8_t> m_received;
    std::optional<EncryptionHolder> m_encryptCipher;
    std::optional<EncryptionHolder> m_decryptCipher;
    std::weak_ptr<ServedClient> m_servedClient;
    int m_latency = 0;
    int64_t m_lastReceived = TickUtil::GetStopwatchTick(); // when the last complete frame came
    bool m_isClosed = false;
};

RealtimeListener::RealtimeListener(RealtimeServers& servers, ListenerOptions options)
    : m_servers(servers), m_options(std::move(options)), m_server(m_options.address, m_options.port)
{
    {
        const std::lock_guard guard(m_servers.lock); // the backend may already issue tickets
        m_servers.tickets.SetAddress(m_options.address, GetPort());
    }
    m_thread = StartNamedThread("RealtimeServers", [this] { Run(); });
}

RealtimeListener::~RealtimeListener()
{
    m_stopped = true;
    m_server.Wake();
    m_thread.join();
    const std::lock_guard guard(m_servers.lock); // the backend may still use the servers
    for (const auto& [id, client] : m_clients)
        client->Disconnect();
}

void RealtimeListener::Run()
{
    int64_t nextUpdate = 0;
    while (!m_stopped) {
        m_server.Serve(*this, UpdateInterval); // waits for clients, but no longer than this interval
        const std::lock_guard guard(m_servers.lock);
        const int64_t now = TickUtil::GetStopwatchTick();
        if (now < nextUpdate) continue;
        nextUpdate = now + UpdateInterval.count();
        m_servers.Update(now);
        DropClosedAndSilent(now);
    }
    if (m_options.finishesMatches) FinishMatches();
}

// Ends all matches, and then waits until the clients have disconnected, as they do once they have the result. If the
// sockets were closed at once, the result could get lost.
void RealtimeListener::FinishMatches()
{
    {
        const std::lock_guard guard(m_servers.lock);
        m_servers.rooms.Finish();
    }
    const int64_t end = TickUtil::GetStopwatchTick() + ClosingTimeout;
    while (!m_clients.empty() && TickUtil::GetStopwatchTick() < end)
        m_server.Serve(*this, UpdateInterval);
}

void RealtimeListener::OnOpened(SocketServer::Id connection)
{
    const std::lock_guard guard(m_servers.lock);
    auto client = std::make_shared<Client>(*this, connection);
    client->self = client;
    m_clients.emplace(connection, std::move(client));
    // Anybody can connect. If too many connections have shown no ticket, the oldest of them is closed, to leave room
    // for players.
    m_withoutTicket.insert(connection);
    if (m_withoutTicket.size() <= MaxClientsWithoutTicket) return;
    const SocketServer::Id oldest = *m_withoutTicket.begin();
    m_server.Close(oldest); // doesn't call `OnClosed`
    Drop(oldest);
}

void RealtimeListener::OnReceived(SocketServer::Id connection, std::span<const uint8_t> bytes)
{
    const std::lock_guard guard(m_servers.lock);
    const auto client = m_clients.at(connection);
    try {
        client->Receive(bytes);
        if (client->HasTicket()) m_withoutTicket.erase(connection);
    } catch (const std::exception& error) {
        Debug::LogWarning(std::string("a client is dropped: ") + error.what());
        client->Close();
    }
}

void RealtimeListener::OnClosed(SocketServer::Id connection)
{
    const std::lock_guard guard(m_servers.lock);
    Drop(connection);
}

void RealtimeListener::DropClosedAndSilent(int64_t now)
{
    std::vector<SocketServer::Id> ended;
    for (const auto& [id, client] : m_clients)
        if (client->IsClosed() || now - client->GetLastReceived() > m_options.silenceLimit) ended.push_back(id);
    for (const SocketServer::Id id : ended) {
        m_server.Close(id);
        Drop(id);
    }
}

// Forgets a client whose socket is closed.
void RealtimeListener::Drop(SocketServer::Id connection)
{
    m_withoutTicket.erase(connection);
    const auto found = m_clients.find(connection);
    if (found == m_clients.end()) return;
    const auto client = found->second;
    m_clients.erase(found);
    client->Disconnect();
}
