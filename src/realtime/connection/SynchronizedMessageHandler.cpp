/*
 * Collects messages and state changes from any thread in a single queue, so that Pump hands them
 * to the parent in the order in which they were reported.
 */
#include "realtime/connection/SynchronizedMessageHandler.h"

#include "platform/log/Debug.h"

#include <utility>

namespace OstrelRTP {

void SynchronizedMessageHandler::ReceivedMessage(Message message) { Queue(std::move(message)); }
void SynchronizedMessageHandler::OnStateChange(ConnectionState state) { Queue(state); }

void SynchronizedMessageHandler::Queue(Event event)
{
    std::lock_guard lock(m_mutex);
    m_runQueue.push_back(std::move(event));
}

void SynchronizedMessageHandler::Pump()
{
    // The lock covers only the swap, so reporting threads don't wait for the parent. What they add
    // meanwhile is left for the next Pump.
    std::vector<Event> events;
    {
        std::lock_guard lock(m_mutex);
        events.swap(m_runQueue);
    }
    for (Event& event : events) {
        // Checked before each event, since the parent may call Abort while handling the previous
        // one.
        if (m_aborted) return;
        try {
            if (auto* message = std::get_if<Message>(&event))
                m_parent.ReceivedMessage(std::move(*message));
            else
                m_parent.OnStateChange(std::get<ConnectionState>(event));
        } catch (const std::exception& error) { // one bad message must not cost the others
            Debug::LogException(error);
        }
    }
}

} // namespace OstrelRTP
