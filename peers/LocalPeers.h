#pragma once

#include "connector/HttpExecutor.h"
#include "peers/backend/Backend.h"
#include "peers/backend/BackendServer.h"
#include "peers/realtime/RealtimeListener.h"

#include <memory>
#include <string>

// The servers inside the game's own process, which are used if no address is set. The game on screen talks to them
// through a loopback port; a world that is stepped by hand is answered at once, without socket or thread.
class LocalPeers {
public:
    // The current world's, made at first use. Its data lies in the world's folder.
    static LocalPeers& Current();
    // Lets the current world play on the servers of another.
    static void Join(std::shared_ptr<Backend> backend);

    explicit LocalPeers(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    const std::shared_ptr<Backend>& GetBackend() const { return m_backend; }

    // Sets `executor` to one for the backend, and returns its address. Also connects the match and room servers.
    std::string Connect(std::shared_ptr<OstrelConnector::HttpExecutor>& executor);

private:
    const std::shared_ptr<Backend> m_backend;
    std::unique_ptr<BackendServer> m_server;
    std::unique_ptr<RealtimeListener> m_listener;
};
