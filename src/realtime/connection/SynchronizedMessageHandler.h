#pragma once

#include "realtime/connection/MessageHandler.h"

#include <mutex>
#include <variant>
#include <vector>

namespace OstrelRTP {

// Passes what a connection's threads report to the main thread.
class SynchronizedMessageHandler : public MessageHandler {
public:
    // The parent outlives every `Pump`.
    explicit SynchronizedMessageHandler(MessageHandler& parent) : m_parent(parent) {}

    // For any thread.
    void ReceivedMessage(Message message) override;
    void OnStateChange(ConnectionState state) override;

    // For the main thread: passes everything that was reported so far to the parent.
    void Pump();
    // For the main thread: passes nothing more to the parent, not even the rest of a running `Pump`.
    void Abort() { m_aborted = true; }

private:
    using Event = std::variant<Message, ConnectionState>;

    void Queue(Event event);

    MessageHandler& m_parent;
    bool m_aborted = false;
    std::mutex m_mutex; // guards the queue
    std::vector<Event> m_runQueue;
};

} // namespace OstrelRTP
