#pragma once

#include "realtime/connection/Message.h"

#include <vector>

namespace OstrelRTP {

// Keeps the room messages that the server may not have received, to send them again after a reconnect.
class MessageRecoverer {
public:
    void PutMessage(Message message);
    // Deletes the messages that the server has received. `serverMessageCounter` is the number of all messages that it
    // has received from this client.
    void UpdateServerMessageCounter(int serverMessageCounter);
    // Returns the messages that the server lacks after a reconnect, and deletes them here: whoever sends them again
    // puts them back.
    std::vector<Message> RecoverAfterDisconnect(int serverMessageCounter);

private:
    int m_clientMessageCounter = 0;       // messages that the server has received, or that are still buffered
    std::vector<Message> m_messageBuffer; // oldest first
};

} // namespace OstrelRTP
