#pragma once

#include "platform/net/HttpClient.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace OstrelConnector {

// A request that was posted, and its answer once there is one.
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
    // For what doesn't go through the queue, such as pictures.
    virtual void Send(HttpRequest request, HttpClient::Done done)
    {
        HttpClient::Current().Send(std::move(request), std::move(done));
    }
};

class HttpExecutorFactory {
public:
    // Over the network.
    static std::unique_ptr<HttpExecutor> Create();
    // Sets `executor` to one for the backend inside the game, and returns its address. Null in a build without one.
    static inline std::string (*Local)(std::shared_ptr<HttpExecutor>& executor) = nullptr;
};

} // namespace OstrelConnector
