/*
 * Tracks which sent messages the server has confirmed by comparing two running counts. The buffer
 * holds the newest messages of the client's count: with a count of 10 and four buffered, these are
 * numbers 7 to 10. Both methods that take the server's count rely on this to turn a difference of
 * counts into a position in the buffer.
 */
#include "realtime/connection/MessageRecoverer.h"

#include "platform/log/Debug.h"

#include <cstdint>
#include <string>
#include <utility>

namespace OstrelRTP {
namespace {

void LogCounterTooHigh(int server, int client)
{
    Debug::LogError("serverMessageCounter (" + std::to_string(server) + ") is greater than _clientMessageCounter (" +
                    std::to_string(client) + "), THIS SHOULD NEVER HAPPEN");
}

} // namespace

void MessageRecoverer::PutMessage(Message message)
{
    ++m_clientMessageCounter;
    m_messageBuffer.push_back(std::move(message));
}

void MessageRecoverer::UpdateServerMessageCounter(int serverMessageCounter)
{
    if (m_clientMessageCounter < serverMessageCounter) {
        LogCounterTooHigh(serverMessageCounter, m_clientMessageCounter);
        m_clientMessageCounter = serverMessageCounter;
        m_messageBuffer.clear();
        return;
    }
    const auto buffered = static_cast<int64_t>(m_messageBuffer.size());
    // How many of the buffered messages the server has received: at most all of them.
    const int64_t received = serverMessageCounter + buffered - m_clientMessageCounter;
    // With a count of 10, four messages buffered and 8 received by the server, 8 + 4 - 10 = 2 are
    // erased, and 9 and 10 stay. A negative result means that the server reports fewer than were
    // already removed; nothing is erased then.
    if (received > 0) m_messageBuffer.erase(m_messageBuffer.begin(), m_messageBuffer.begin() + received);
    if (received != 0)
        Debug::Log("Removed Received Messages - " + std::to_string(received) + " - " +
                   std::to_string(m_messageBuffer.size()));
}

std::vector<Message> MessageRecoverer::RecoverAfterDisconnect(int serverMessageCounter)
{
    // The returned messages are counted, and buffered, again when they are sent again.
    const int previous = std::exchange(m_clientMessageCounter, serverMessageCounter);
    // Nothing has to be sent again. Messages that are still buffered are removed by the next
    // UpdateServerMessageCounter.
    if (previous == serverMessageCounter) return {};
    if (previous < serverMessageCounter) {
        LogCounterTooHigh(serverMessageCounter, previous);
        return {};
    }
    const int64_t missing = int64_t(previous) - serverMessageCounter;
    if (missing > static_cast<int64_t>(m_messageBuffer.size())) {
        Debug::LogError("missingMessages (" + std::to_string(missing) +
                        ") is greater than the buffered message list (" + std::to_string(m_messageBuffer.size()) +
                        "), THIS SHOULD NEVER HAPPEN");
        return {};
    }
    std::vector<Message> recovered = std::exchange(m_messageBuffer, {});
    // Keeps only the newest ones. With 10 counted and 8 received, the last two are returned, and
    // putting them back raises the count from 8 to 10 again.
    recovered.erase(recovered.begin(), recovered.end() - missing);
    Debug::Log("Recovered Messages - " + std::to_string(missing));
    return recovered;
}

} // namespace OstrelRTP
