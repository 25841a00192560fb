#pragma once

#include "connector/HttpExecutor.h"
#include "peers/backend/Backend.h"

// Brings the game's requests to a backend in the same process, without socket or thread. The bytes are the same as over
// HTTP.
class BackendExecutor : public OstrelConnector::HttpExecutor {
public:
    explicit BackendExecutor(std::shared_ptr<Backend> backend) : m_backend(std::move(backend)) {}

    std::shared_ptr<OstrelConnector::HttpResponse> Request(const std::string& url, std::string body,
                                                           Headers headers) override;
    void Send(HttpRequest request, HttpClient::Done done) override;

    // The backend's address. `Request` gets only URLs that begin with it; `Send` passes all others to the network.
    static constexpr std::string_view Address = "http://localhost";

private:
    HttpReply Answer(HttpRequest request);

    const std::shared_ptr<Backend> m_backend;
};
