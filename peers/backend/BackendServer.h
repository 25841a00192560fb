#pragma once

#include "peers/backend/Backend.h"

#include <memory>
#include <string>

// Serves a backend over HTTP, on threads of its own.
class BackendServer {
public:
    // Listens at that address; port 0 takes a free one. Throws when it is taken.
    BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port);
    ~BackendServer();

    int GetPort() const { return m_port; }

private:
    class Listener;

    int m_port = 0;
    std::unique_ptr<Listener> m_listener;
};
