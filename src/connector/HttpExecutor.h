#pragma once

#include "platform/net/HttpClient.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace OstrelConnector {

// One post under way, or ended.
class HttpResponse {
public:
    virtual ~HttpResponse() = default;
    virtual bool Done() const = 0;
    // No answer came. An answer with any status is none.
    virtual bool Error() const = 0;
    virtual std::string ErrorMessage() const = 0;
    virtual int Status() const = 0;
    virtual const std::string& Body() const = 0;
};

// The road to the backend, which the queue knows no more of.
class HttpExecutor {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;

    virtual ~HttpExecutor() = default;
    // Posts the bytes and returns at once.
    virtual std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) = 0;
    // What travels beside the queue, such as pictures.
    virtual void Send(HttpRequest request, HttpClient::Done done)
    {
        HttpClient::Current().Send(std::move(request), std::move(done));
    }
};

class HttpExecutorFactory {
public:
    // Over the network.
    static std::unique_ptr<HttpExecutor> Create();
    // Gives the way to a backend within the game itself, and returns its address. Null in a build without one.
    static inline std::string (*Local)(std::shared_ptr<HttpExecutor>& executor) = nullptr;
};

} // namespace OstrelConnector
