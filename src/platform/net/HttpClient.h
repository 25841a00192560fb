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

// One request. Certificates are checked; plain http goes to this machine only.
struct HttpRequest {
    struct Part {
        std::string name;
        std::string content;
        std::optional<std::string> fileName; // makes it a file field, also an empty one
        std::string contentType;
    };
    using Headers = std::vector<std::pair<std::string, std::string>>;

    static HttpRequest Get(std::string url) { return {.method = "GET", .url = std::move(url)}; }
    // Asks for the content only if the copy with that ETag is out of date; otherwise the status is 304.
    static HttpRequest GetIfChanged(std::string url, std::string etag);
    static HttpRequest Post(std::string url, std::string body, Headers headers = {});
    static HttpRequest PostForm(std::string url, std::vector<Part> parts, Headers headers = {});

    // The last header of that name, ignoring case; empty if there is none.
    std::string_view Header(std::string_view name) const;
    const Part& GetPart(std::string_view name) const; // an empty one if there is none

    std::string method;
    std::string url;
    Headers headers = {}; // sent in this order
    std::string body = {};
    std::vector<Part> parts = {};
    std::chrono::milliseconds timeOut = std::chrono::seconds(60); // for the whole exchange
    size_t replyLimit = 64 << 20;
};

struct HttpReply {
    // Why no answer came. Empty when one did, whatever its status.
    std::string error;
    int status = 0;
    std::string body;
    HttpRequest::Headers headers;

    std::string_view Header(std::string_view name) const; // as in a request
};

// Runs requests in the background, all on one thread of its own.
class HttpClient {
public:
    using Id = uint64_t;
    using Done = std::function<void(const HttpReply&)>;

    // The current world's.
    static HttpClient& Current();

    // Whether the address can be reached without a network.
    static bool IsOnThisMachine(const std::string& url);

    explicit HttpClient(std::shared_ptr<Dispatcher> mainThread);
    ~HttpClient(); // cancels what is under way

    // `done` is called once, through the main thread's queue, unless the request is cancelled before.
    Id Send(HttpRequest request, Done done);
    void Cancel(Id id);

private:
    class Worker;

    const std::shared_ptr<Dispatcher> m_mainThread;
    const std::shared_ptr<std::map<Id, Done>> m_waiting = std::make_shared<std::map<Id, Done>>(); // main thread only
    Id m_lastId = 0;
    std::unique_ptr<Worker> m_worker; // from the first request on
};
