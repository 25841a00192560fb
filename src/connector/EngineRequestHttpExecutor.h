#pragma once

#include "connector/HttpExecutor.h"
#include "platform/net/HttpClient.h"

#include <string_view>

namespace OstrelConnector {

class EngineRequestHttpResponse : public HttpResponse {
public:
    bool Done() const override { return m_done; }
    bool Error() const override { return m_done && !m_reply.error.empty(); }
    std::string ErrorMessage() const override { return m_reply.error; }
    int Status() const override { return m_reply.status; }
    const std::string& Body() const override { return m_reply.body; }
    std::string_view GetHeader(std::string_view name) const { return m_reply.Header(name); }

    void Finish(const HttpReply& reply);

private:
    bool m_done = false;
    HttpReply m_reply;
};

// Posts through the engine's HTTPS client, which checks certificates.
class EngineRequestHttpExecutor : public HttpExecutor {
public:
    std::shared_ptr<HttpResponse> Request(const std::string& url, std::string body, Headers headers) override;
};

} // namespace OstrelConnector
