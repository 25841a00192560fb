#include "realtime/connection/Connection.h"

namespace OstrelRTP {

ConnectionState Connection::GetState() const
{
    std::lock_guard lock(m_mutex);
    return m_state;
}

std::string Connection::GetFailMessage() const
{
    std::lock_guard lock(m_mutex);
    return m_failMessage;
}

void Connection::SendMessages(const std::vector<Message>& messages)
{
    for (const Message& message : messages)
        SendMessage(message);
}

// The handler is called under the lock, so that it gets the changes in their order.
void Connection::SetState(ConnectionState state)
{
    std::lock_guard lock(m_mutex);
    if (state == m_state || m_state == ConnectionState::Closed || m_state == ConnectionState::Failed) return;
    m_state = state;
    if (m_messageHandler) m_messageHandler->OnStateChange(state);
}

// Only the first error is kept: later ones come from the closing of the connection.
void Connection::Fail(const std::string& text, const std::exception& error)
{
    {
        std::lock_guard lock(m_mutex);
        if (m_failMessage.empty()) m_failMessage = text + ":" + error.what();
    }
    OnClose(ConnectionState::Failed);
}

} // namespace OstrelRTP
