#pragma once

#include "realtime/connection/Message.h"

#include <memory>

// The server's end of a connection to a client, over a socket or within the process.
class ClientLink {
public:
    virtual ~ClientLink() = default;
    virtual void Send(const OstrelRTP::Message& message) = 0;
    virtual void Close() = 0;
    // The last round trip in milliseconds, as the client has measured it.
    virtual int GetLatency() const = 0;
};

// What the match server or a room knows of one client. The object also exists while the client isn't connected. A new
// connection replaces the previous one.
class ServedClient {
public:
    virtual ~ServedClient();

    void Connect(std::shared_ptr<ClientLink> link);
    // To be called when a link has ended. Does nothing if another link has replaced it.
    void Disconnect(const ClientLink& link);
    bool IsConnected() const { return m_link != nullptr; }
    int GetLatency() const { return m_link ? m_link->GetLatency() : 0; }
    // Without a connection, the message is lost.
    void Send(const OstrelRTP::Message& message);

    virtual void OnMessage(const OstrelRTP::Message& message) = 0;

protected:
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;

private:
    std::shared_ptr<ClientLink> m_link;
};
