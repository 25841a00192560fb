#pragma once

#include "realtime/connection/Message.h"

#include <vector>

namespace OstrelRTP {

// Keeps the room messages that the server may not have got, to send them again after a reconnect.
class MessageRecoverer {
public:
    void PutMessage(Message message);
    // The server has told how many of this client's messages it got.
    void UpdateServerMessageCounter(int serverMessageCounter);
    // The same after a reconnect. Gives the messages that are missing there; sending them puts them back in here.
    std::vector<Message> RecoverAfterDisconnect(int serverMessageCounter);

private:
    int m_clientMessageCounter = 0;
    std::vector<Message> m_messageBuffer; // oldest first
};

} // namespace OstrelRTP
