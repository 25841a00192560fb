#include "peers/backend/BackendExecutor.h"

#include "peers/ServersSide.h"
#include "platform/tasks/Dispatcher.h"

#include <algorithm>

namespace {

constexpr std::string_view ApiPath = "/api/";

class Answered : public OstrelConnector::HttpResponse {
public:
    explicit Answered(Backend::Reply reply) : m_reply(std::move(reply)) {}
    bool Done() const override { return true; }
    bool Error() const override { return false; }
    std::string ErrorMessage() const override { return {}; }
    int Status() const override { return m_reply.status; }
    const std::string& Body() const override { return m_reply.body; }

private:
    const Backend::Reply m_reply;
};

} // namespace

std::shared_ptr<OstrelConnector::HttpResponse> BackendExecutor::Request(const std::string& url, std::string body,
                                                                        Headers headers)
{
    const size_t path = url.find(ApiPath);
    const auto session = std::ranges::find(headers, "payload-session", &Headers::value_type::first);
    if (path == url.npos || session == headers.end()) return std::make_shared<Answered>(Backend::Reply{404, ""});
    const ServersSide servers;
    return std::make_shared<Answered>(m_backend->Handle(url.substr(path + ApiPath.size()), session->second, body));
}

// Handed over in the next step, as over the network.
void BackendExecutor::Send(HttpRequest request, HttpClient::Done done)
{
    if (!request.url.starts_with(Address)) return HttpExecutor::Send(std::move(request), std::move(done));

    Dispatcher::Current()->InvokeAsync([reply = Answer(request), done = std::move(done)] { done(reply); });
}

HttpReply BackendExecutor::Answer(const HttpRequest& request)
{
    const ServersSide servers;
    if (request.method == "POST") {
        const auto part = [&](std::string_view name) {
            const auto found = std::ranges::find(request.parts, name, &HttpRequest::Part::name);
            return found == request.parts.end() ? std::string() : found->content;
        };
        return {.status = m_backend->PostPicture(part("upload"), part("file"))};
    }
    const auto known = std::ranges::find(request.headers, "If-None-Match", &HttpRequest::Headers::value_type::first);
    return m_backend->Get(request.url.substr(Address.size()), known == request.headers.end() ? "" : known->second);
}
