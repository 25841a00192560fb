#pragma once

#include "realtime/connection/MessageHandler.h"
#include "realtime/connection/RtpConfiguration.h"
#include "realtime/connection/ServerClock.h"

#include <cstdint>
#include <exception>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace OstrelRTP {

class ConnectionContext;

// A client's connection to one server. Used once: a connection that has closed or failed is replaced, never reused.
class Connection {
public:
    virtual ~Connection() = default;

    // Call both before `Connect`. The handler may be called on any thread, and should only queue what it gets. The
    // context gives the time-out, and counts how often it was reached.
    void SetMessageHandler(std::shared_ptr<MessageHandler> handler) { m_messageHandler = std::move(handler); }
    void SetConnectionContext(std::shared_ptr<ConnectionContext> context) { m_connectionContext = std::move(context); }

    ConnectionState GetState() const;
    // Returns the time of the last round trip in milliseconds, or 0 if none was measured yet.
    int64_t GetLatency() const { return m_serverClock.GetLatency(); }
    // Returns why the connection has failed.
    std::string GetFailMessage() const;

    // Returns at once. The handler is told the result.
    virtual void Connect() {}
    virtual void SendMessage(Message message) = 0;
    void SendMessages(const std::vector<Message>& messages);
    // Returns before the connection has ended.
    void CloseAsync() { OnClose(ConnectionState::Closed); }
    // Whether all its threads have ended, so that its destructor needn't wait for them.
    virtual bool HasEnded() const { return true; }

    // Returns by how many milliseconds the server's clock is ahead of `TickUtil::GetCurrentGlobalTick`.
    virtual int64_t GetServerTickOffsetToLocalGlobalTick() const = 0;
    virtual ConnectionConfiguration GetDefaultConnectionConfiguration() const = 0;
    // The configuration of time-outs refers to connections by this name.
    virtual std::string_view GetClassName() const = 0;

protected:
    explicit Connection(ConnectionState state) : m_state(state) {}

    // Begins to close the connection, which ends in `closedState`, and returns at once.
    virtual void OnClose(ConnectionState closedState) = 0;
    // Also tells the handler if the state has changed. Closed and Failed are final.
    void SetState(ConnectionState state);
    void Fail(const std::string& text, const std::exception& error);

    std::shared_ptr<MessageHandler> m_messageHandler;
    std::shared_ptr<ConnectionContext> m_connectionContext;
    ServerClock m_serverClock;

private:
    mutable std::mutex m_mutex; // guards what follows
    ConnectionState m_state;
    std::string m_failMessage;
};

} // namespace OstrelRTP
