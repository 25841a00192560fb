#pragma once

#include "peers/backend/Backend.h"
#include "platform/net/HttpServer.h"

#include <memory>
#include <string>

// Serves a backend over HTTP, on threads of its own.
class BackendServer {
public:
    // Listens at `address`. Port 0 stands for any free port. Throws if the port is in use.
    BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port);

    int GetPort() const { return m_server.GetPort(); }

private:
    HttpServer m_server;
};
