#pragma once

#include "realtime/connection/Connection.h"
#include "realtime/connection/ConnectionParameters.h"

#include <cstdint>
#include <memory>

struct RealtimeServers;
class ServedClient;

// A client's connection to servers in the same process. Its messages are the same as over TCP, but there is no socket,
// cipher or thread: for tests that play whole matches.
class InProcessConnection : public OstrelRTP::Connection {
public:
    InProcessConnection(std::shared_ptr<RealtimeServers> servers, OstrelRTP::ConnectionParameters parameters);
    ~InProcessConnection() override;

    void Connect() override;
    void SendMessage(OstrelRTP::Message message) override;
    int64_t GetServerTickOffsetToLocalGlobalTick() const override;
    // The connection may stay silent for 5 seconds.
    OstrelRTP::ConnectionConfiguration GetDefaultConnectionConfiguration() const override { return {"5"}; }
    std::string_view GetClassName() const override { return "InProcessConnection"; }

protected:
    void OnClose(OstrelRTP::ConnectionState closedState) override;

private:
    class Link;

    const std::shared_ptr<RealtimeServers> m_servers;
    const OstrelRTP::ConnectionParameters m_parameters;
    std::shared_ptr<Link> m_link;
    std::weak_ptr<ServedClient> m_servedClient; // what the server knows of this client
};
