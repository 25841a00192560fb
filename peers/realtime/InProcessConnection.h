#pragma once

#include "realtime/Connection.h"
#include "realtime/ConnectionParameters.h"

#include <cstdint>
#include <functional>
#include <memory>

struct RealtimeServers;
class ServedClient;

// A client's connection to servers of the same process: the same messages, without socket, cipher or thread. For whole
// matches in tests: set `StateContext::ConnectionMaker` to make these, and update the servers between steps.
class InProcessConnection : public OstrelRTP::Connection {
public:
    // `serverTick` reads the servers' clock.
    InProcessConnection(RealtimeServers& servers, std::function<int64_t()> serverTick,
                        OstrelRTP::ConnectionParameters parameters);
    ~InProcessConnection() override;

    void Connect() override;
    void SendMessage(OstrelRTP::Message message) override;
    int64_t GetServerTickOffsetToLocalGlobalTick() const override;
    OstrelRTP::ConnectionConfiguration GetDefaultConnectionConfiguration() const override { return {"5"}; }
    std::string_view GetClassName() const override { return "InProcessConnection"; }

    // As if the network had gone.
    void Break() { OnClose(OstrelRTP::ConnectionState::Failed); }

protected:
    void OnClose(OstrelRTP::ConnectionState closedState) override;

private:
    class Link;

    RealtimeServers& m_servers;
    const std::function<int64_t()> m_serverTick;
    const OstrelRTP::ConnectionParameters m_parameters;
    std::shared_ptr<Link> m_link;
    std::weak_ptr<ServedClient> m_served;
};
