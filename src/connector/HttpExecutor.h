#pragma once

#include "platform/net/HttpClient.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace OstrelConnector {

// The answer to a request that was posted. It may still be on its way.
class HttpResponse {
public:
    virtual ~HttpResponse() = default;
    virtual bool Done() const = 0;
    // Whether the request has ended without an answer. An answer with an error status doesn't count.
    virtual bool Error() const = 0;
    virtual std::string ErrorMessage() const = 0;
    virtual int Status() const = 0;
    virtual const std::string& Body() const = 0;
};

// Sends requests to the backend, so that the queue needn't know how.
class HttpExecutor {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;

    virtual ~HttpExecutor() = default;
    // Posts the bytes and returns at once.
    virtual std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) = 0;
    // Sends a request that doesn't belong to the queue, such as one for a picture.
    virtual void Send(HttpRequest request, HttpClient::Done done)
    {
        HttpClient::Current().Send(std::move(request), std::move(done));
    }
};

class HttpExecutorFactory {
public:
    // Returns an executor that uses the network.
    static std::unique_ptr<HttpExecutor> Create();
    // Starts a backend inside the game, sets `executor` to one that calls it, and returns the backend's address. The
    // pointer is null in a build without such a backend.
    static inline std::string (*Local)(std::shared_ptr<HttpExecutor>& executor) = nullptr;
};

} // namespace OstrelConnector
