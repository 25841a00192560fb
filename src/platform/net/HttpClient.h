#pragma once

#include "platform/tasks/Dispatcher.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A request that the client sends, or that the server has received. `HttpClient` checks certificates, and uses plain
// http only within this machine.
struct HttpRequest {
    struct Part {
        std::string name;
        std::string content;
        std::optional<std::string> fileName; // if it is set, even to "", the part is sent as a file
        std::string contentType;
    };
    using Headers = std::vector<std::pair<std::string, std::string>>;

    static HttpRequest Get(std::string url) { return {.method = "GET", .url = std::move(url)}; }
    // Asks for the content only if it has changed since the copy with that ETag; otherwise the status is 304.
    static HttpRequest GetIfChanged(std::string url, std::string etag);
    static HttpRequest Post(std::string url, std::string body, Headers headers = {});
    static HttpRequest PostForm(std::string url, std::vector<Part> parts, Headers headers = {});

    // The last header of that name, ignoring case; empty if there is none.
    std::string_view Header(std::string_view name) const;
    const Part& GetPart(std::string_view name) const; // an empty part if there is none of that name

    std::string method;
    std::string url;
    Headers headers = {}; // sent in this order
    std::string body = {};
    std::vector<Part> parts = {};
    std::chrono::milliseconds timeOut = std::chrono::seconds(60); // for the whole exchange
    size_t replyLimit = 64 << 20; // for the answer's body, in bytes; a longer one is an error
};

struct HttpReply {
    // Why no answer has come. Empty if one has come, whatever its status.
    std::string error;
    int status = 0;
    std::string body;
    HttpRequest::Headers headers;

    std::string_view Header(std::string_view name) const; // like `HttpRequest::Header`
};

// Sends requests in the background. One thread of its own handles all of them.
class HttpClient {
public:
    using Id = uint64_t;
    using Done = std::function<void(const HttpReply&)>;

    // The current world's client.
    static HttpClient& Current();

    // Whether the URL names this machine, so that no network is needed.
    static bool IsOnThisMachine(const std::string& url);

    explicit HttpClient(std::shared_ptr<Dispatcher> mainThread);
    ~HttpClient(); // cancels all requests

    // `done` is called once, on the main thread, unless the request is cancelled before.
    Id Send(HttpRequest request, Done done);
    void Cancel(Id id);

private:
    class Worker;

    const std::shared_ptr<Dispatcher> m_mainThread;
    // The callbacks of the requests that aren't answered yet. Used on the main thread only.
    const std::shared_ptr<std::map<Id, Done>> m_callbacks = std::make_shared<std::map<Id, Done>>();
    Id m_lastId = 0;
    std::unique_ptr<Worker> m_worker; // from the first request on
};
