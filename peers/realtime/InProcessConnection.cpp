/*
 * Carries messages between a client and its `ServedClient` by direct calls. `Connect` finds the
 * `ServedClient` by the ticket in the init payload and hands it a `Link` for the way back. Calls
 * to the `ServedClient` run in a `ServerScope`, and the link's deliveries in the client's world.
 * Whichever side ends the connection first cuts the link's pointer, so later sends do nothing.
 */
#include "peers/realtime/InProcessConnection.h"

#include "peers/ServerScope.h"
#include "peers/realtime/RealtimeServers.h"
#include "platform/objects/World.h"
#include "realtime/connection/TickUtil.h"

#include <stdexcept>
#include <utility>

using namespace OstrelRTP;

// The server's end of the connection. The client's message handler keeps what the server sends until the client's next
// frame. The calls switch to the client's world, since the server may be working for another client at that moment.
class InProcessConnection::Link : public ClientLink {
public:
    explicit Link(InProcessConnection& connection) : m_connection(&connection) {}
    void Send(const Message& message) override
    {
        if (!m_connection) return;
        const World::Scope scope(m_world);
        m_connection->m_messageHandler->ReceivedMessage(message);
    }
    void Close() override
    {
        if (!m_connection) return;
        const World::Scope scope(m_world);
        std::exchange(m_connection, nullptr)->SetState(ConnectionState::Failed);
    }
    int GetLatency() const override { return 0; }
    void Detach() { m_connection = nullptr; }

private:
    InProcessConnection* m_connection;
    // Taken when the link is made, so `Connect` has to make the link before it enters the
    // `ServerScope`.
    World& m_world = World::Current(); // the client's
};

InProcessConnection::InProcessConnection(std::shared_ptr<RealtimeServers> servers, ConnectionParameters parameters)
    : Connection(ConnectionState::Initialized), m_servers(std::move(servers)), m_parameters(std::move(parameters))
{
}

// The server may still share the link, so `OnClose` has to detach it before this object is gone.
InProcessConnection::~InProcessConnection() { OnClose(ConnectionState::Closed); }

void InProcessConnection::Connect()
{
    // An unknown ticket and one whose client no longer exists fail alike.
    const Tickets::Ticket* ticket = m_servers->tickets.Find(m_parameters.GetInitPayload());
    const auto servedClient = ticket ? ticket->client.lock() : nullptr;
    if (!servedClient) return Fail("could not connect", std::runtime_error("an unknown ticket"));
    SetState(ConnectionState::Connected);
    m_servedClient = servedClient;
    m_link = std::make_shared<Link>(*this);
    const ServerScope scope;
    servedClient->Connect(m_link);
}

void InProcessConnection::SendMessage(Message message)
{
    // Messages are dropped silently before `Connect` has succeeded and after the connection has
    // ended.
    const auto servedClient = m_servedClient.lock();
    if (!servedClient || GetState() != ConnectionState::Connected) return;
    const ServerScope scope;
    servedClient->OnMessage(message);
}

int64_t InProcessConnection::GetServerTickOffsetToLocalGlobalTick() const
{
    // With the server at tick 5000 and the client at 1200, the offset is 3800.
    return m_servers->tick - TickUtil::GetCurrentGlobalTick();
}

void InProcessConnection::OnClose(ConnectionState closedState)
{
    // Taking the link out first makes a second call, such as the destructor's after an earlier
    // close, skip the disconnect.
    if (const auto link = std::exchange(m_link, nullptr)) {
        link->Detach();
        const ServerScope scope;
        if (const auto servedClient = m_servedClient.lock()) servedClient->Disconnect(*link);
    }
    SetState(closedState);
}
