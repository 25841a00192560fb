#pragma once

#include "peers/backend/Backend.h"
#include "platform/net/HttpServer.h"

#include <memory>
#include <string>

// Serves a backend over HTTP, on threads of its own.
class BackendServer {
public:
    // Listens at that address; port 0 takes a free one. Throws when it is taken.
    BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port);

    int GetPort() const { return m_server.GetPort(); }

private:
    HttpServer m_server;
};
