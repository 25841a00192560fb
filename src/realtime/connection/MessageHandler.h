#pragma once

#include "platform/json/Record.h"
#include "realtime/connection/Message.h"

namespace OstrelRTP {

enum class ConnectionState { Initialized = 0, Connected = 1, Closed = 2, Failed = 3 };
ENUMERATORS(ConnectionState, Initialized, Connected, Closed, Failed)

// Gets the messages and changes of a connection.
class MessageHandler {
public:
    virtual ~MessageHandler() = default;
    virtual void ReceivedMessage(Message message) = 0;
    virtual void OnStateChange(ConnectionState state) = 0;
};

} // namespace OstrelRTP
