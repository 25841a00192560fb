#pragma once

#include "realtime/connection/Message.h"

#include <memory>

// The server's end of a connection to a client, over a socket or within the process.
class ClientLink {
public:
    virtual ~ClientLink() = default;
    virtual void Send(const OstrelRTP::Message& message) = 0;
    virtual void Close() = 0;
    // In milliseconds, as the client has measured it.
    virtual int GetLatency() const = 0;
};

// A client of the match server or of a room. It exists also while the client isn't connected, and a new connection
// replaces the one before.
class ServedClient {
public:
    virtual ~ServedClient();

    void Connect(std::shared_ptr<ClientLink> link);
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
