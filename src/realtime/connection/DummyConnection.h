#pragma once

#include "realtime/connection/Connection.h"

namespace OstrelRTP {

// Takes the place of a connection while there is none. Messages that are sent through it are lost.
class DummyConnection : public Connection {
public:
    DummyConnection() : Connection(ConnectionState::Closed) {}

    void SendMessage(Message message) override {}
    int64_t GetServerTickOffsetToLocalGlobalTick() const override { return 0; }
    ConnectionConfiguration GetDefaultConnectionConfiguration() const override
    {
        return {.recevieTimeoutExpression = "5"}; // seconds
    }
    std::string_view GetClassName() const override { return "DummyConnection"; }

protected:
    void OnClose(ConnectionState closedState) override {}
};

} // namespace OstrelRTP
