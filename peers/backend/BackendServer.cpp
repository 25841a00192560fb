/*
 * Hands each HTTP request to the backend, which the handler's shared pointer keeps alive.
 */
#include "peers/backend/BackendServer.h"

BackendServer::BackendServer(std::shared_ptr<Backend> backend, const std::string& address, int port)
    : m_server(address, port, [backend = std::move(backend)](const HttpRequest& request, const std::string& client) {
          return backend->Serve(request, client);
      })
{
}
