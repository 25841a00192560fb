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

// A client's way to one server. Used once: a connection that has closed or failed is replaced, never reused.
class Connection {
public:
    virtual ~Connection() = default;

    // Call both before `Connect`. The handler may be called on any thread, and should only queue what it gets.
    void SetMessageHandler(std::shared_ptr<MessageHandler> handler) { m_messageHandler = std::move(handler); }
    void SetConnectionContext(std::shared_ptr<ConnectionContext> context) { m_connectionContext = std::move(context); }

    ConnectionState GetState() const;
    // The last round trip in milliseconds, 0 until it is measured.
    int64_t GetLatency() const { return m_serverClock.GetLatency(); }
    // Why the connection failed.
    std::string GetFailMessage() const;

    // Returns at once; the handler hears how it went.
    virtual void Connect() {}
    virtual void SendMessage(Message message) = 0;
    void SendMessages(const std::vector<Message>& messages);
    // Doesn't wait for the end.
    void CloseAsync() { OnClose(ConnectionState::Closed); }
    // Nothing of it runs any more, so its destructor doesn't wait.
    virtual bool HasEnded() const { return true; }

    virtual int64_t GetServerTickOffsetToLocalGlobalTick() const = 0;
    virtual ConnectionConfiguration GetDefaultConnectionConfiguration() const = 0;
    // The key of its configuration.
    virtual std::string_view GetClassName() const = 0;

protected:
    explicit Connection(ConnectionState state) : m_state(state) {}

    virtual void OnClose(ConnectionState closedState) = 0;
    // Tells the handler of a change. Closed and Failed are final.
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
