#pragma once

#include "connector/HttpExecutor.h"
#include "peers/backend/Backend.h"
#include "peers/backend/BackendServer.h"
#include "peers/realtime/RealtimeListener.h"

#include <memory>
#include <string>

// The servers inside the game's own process, which are used if no server address is set. The game on screen talks to
// them through a loopback port. A world that is stepped by hand calls them directly, without socket or thread.
class LocalPeers {
public:
    // Returns the servers of the current world, and makes them at first use. Their data lies in the world's folder.
    static LocalPeers& Current();
    // Lets the current world use this backend, which another world may have made. Tests use this to let several players
    // meet.
    static void Join(std::shared_ptr<Backend> backend);

    explicit LocalPeers(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    const std::shared_ptr<Backend>& GetBackend() const { return m_backend; }

    // Returns the backend's address, and sets `executor` to an object that sends requests there. Also makes the world
    // connect to this backend's match and room servers.
    std::string Connect(std::shared_ptr<OstrelConnector::HttpExecutor>& executor);

private:
    const std::shared_ptr<Backend> m_backend;
    std::unique_ptr<BackendServer> m_server;
    std::unique_ptr<RealtimeListener> m_listener;
};
