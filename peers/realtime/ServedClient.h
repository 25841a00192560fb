#pragma once

#include "realtime/connection/Message.h"

#include <memory>

// A connection to a client, whatever carries its messages.
class ClientLink {
public:
    virtual ~ClientLink() = default;
    virtual void Send(const OstrelRTP::Message& message) = 0;
    virtual void Close() = 0;
    // Milliseconds, as the client measures it.
    virtual int GetLatency() const = 0;
};

// What a server keeps of one client while the client's connections come and go. Only the latest of them counts.
class ServedClient {
public:
    virtual ~ServedClient();

    void Connect(std::shared_ptr<ClientLink> link);
    void Disconnect(const ClientLink& link);
    bool IsConnected() const { return m_link != nullptr; }
    int GetLatency() const { return m_link ? m_link->GetLatency() : 0; }
    // Lost while there is no connection.
    void Send(const OstrelRTP::Message& message);

    virtual void OnMessage(const OstrelRTP::Message& message) = 0;

protected:
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;

private:
    std::shared_ptr<ClientLink> m_link;
};
